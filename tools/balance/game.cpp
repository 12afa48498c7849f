/*
 * Drives a game without a window, one frame of 1/60 s at a time. The methods that wait for a page
 * go through Run, which calls Frame until a condition holds. For a player who steps back, Frame
 * first turns the direction from Retreat into touch input and then advances the app. The touch
 * stays down between frames, so a longer walk is one drag.
 */
#include "balance/game.h"

#include "engine/app/forms.h"
#include "engine/input/input.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/form_ids.h"
#include "game/core/game_entry.h"
#include "game/core/press.h"
#include "game/core/procedures.h"
#include "game/core/scene_events.h"
#include "game/lobby/chapter_manager.h"

#include <algorithm>

using namespace game;
using engine::The;
using engine::Vec2;
using engine::Vec3;

Game::Game(uint64_t seed)
{
    engine::RunOptions options{.HasWindow = false, .Seed = seed, .Date = engine::DateTime(2024, 5, 1, 10)};
    options.DataFolder = m_Folder.Path;
    options.Content = {"build/assets"};
    options.Begin = GameEntry::Begin;
    m_App = std::make_unique<engine::App>(std::move(options));
}

Game::~Game() = default;

void Game::Run(const std::function<bool()>& isThere)
{
    // Gives up after 3600 frames, a minute of game time, even if the condition is still false.
    for (int frame = 0; frame < 60 * 60 && !isThere(); ++frame) Frame(Player::StandsStill);
}

void Game::ToLobby()
{
    Run([&] { return m_App->Procedures().Is<ProcedureMenu>() && The<engine::Forms>().Find(UIFormId::MenuForm); });
}

void Game::ToBattle(int stageId)
{
    // The stage must be set before the event that starts the battle.
    The<ChapterManager>().SetCurrentStage(stageId);
    engine::Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    Run([] { return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr; });
}

void Game::Frame(Player player)
{
    // Retreat asks for the current battle, so StepsBack is only for frames within one; Run passes
    // StandsStill.
    if (player == Player::StepsBack) Steer(Retreat());
    m_App->Frame(1 / 60.f);
    if (++m_Frames % 30 == 0 && The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
}

bool Game::IsDecided() const { return The<BattleManager>().IsBattleFinish(); }

int Game::EnemiesInSight()
{
    constexpr float Screen = 11; // metres
    BattleModeBase& battle = The<BattleManager>().Battle();
    const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
    if (heroes.empty()) return 0;
    const auto near = battle.BattleEnemyManager().GetEnemyBySight(heroes.front()->Object().Position(), Screen);
    return int(std::count_if(near.begin(), near.end(), [](const Enemy* enemy) { return !enemy->IsDead(); }));
}

// Away from whoever comes close, and back to the middle of the street.
Vec2 Game::Retreat()
{
    BattleModeBase& battle = The<BattleManager>().Battle();
    const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
    if (heroes.empty()) return {};
    const Vec3 here = heroes.front()->Object().Position();
    Vec3 way;
    for (const Enemy* enemy : battle.BattleEnemyManager().GetEnemyBySight(here, 3)) {
        if (enemy->IsDead()) continue;
        const Vec3 from = (here - enemy->Object().Position()).Level();
        // Closer enemies push harder: 1 at 1 m, 0.5 at 2 m. The floor of 0.3 m limits the push and
        // avoids a division by zero.
        way += Normalize(from) / std::max(Length(from), 0.3f);
    }
    if (way == Vec3{}) return {};
    // The pull to the middle grows with the square of the distance: 0.25 at 5 m, and at 10 m 1, as
    // strong as the push.
    way = Normalize(way) - here.Level() * (Length(here.Level()) / 100);
    return Normalize(Vec2{way.X, way.Z});
}

void Game::Steer(Vec2 way)
{
    using What = engine::InputEvent::What;
    auto& input = The<engine::Input>();
    const Vec2 middle{360, 300};
    if (way == Vec2{}) {
        // Lifts the finger once; further calls without a direction feed nothing.
        if (m_IsHeld) input.Feed({.Kind = What::TouchUp, .Place = middle});
        m_IsHeld = false;
        return;
    }
    if (!m_IsHeld) input.Feed({.Kind = What::TouchDown, .Place = middle});
    // The touch must already be down here. A direction of (1, 0) moves it from (360, 300) to (460,
    // 300).
    input.Feed({.Kind = What::TouchMove, .Place = middle + way * 100});
    m_IsHeld = true;
}
