// Plays the first stages many times with two simple players and prints how they fared, beside what we want.
//     balance [fights]        100 unless given; all processors take part

#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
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

#include <array>
#include <cstdio>
#include <filesystem>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace game;
using engine::The;
using engine::Vec2;
using engine::Vec3;

namespace {

enum class Player { StepsBack, StandsStill };

struct Fight {
    int Won = 0, Fell = 0;         // heroes that fell
    float Seconds = 0, Health = 0; // of the weaker hero at the end, as a share
};

// Away from whoever comes close, and back to the middle of the street.
Vec2 Retreat(const RoleBase& leader, std::vector<Enemy*>& near)
{
    const Vec3 here = leader.Object().Position();
    The<BattleManager>().Battle().BattleEnemyManager().GetEnemyBySight(here, 3, near);
    Vec3 way;
    for (const Enemy* enemy : near) {
        if (enemy->IsDead()) continue;
        const Vec3 from = (here - enemy->Object().Position()).Level();
        way += Normalize(from) / std::max(Length(from), 0.3f);
    }
    if (way == Vec3{}) return {};
    way = Normalize(way) - here.Level() * (Length(here.Level()) / 100);
    return Normalize(Vec2{way.X, way.Z});
}

void Steer(Vec2 way, bool& isHeld)
{
    using What = engine::InputEvent::What;
    auto& input = The<engine::Input>();
    const Vec2 middle{360, 300};
    if (way == Vec2{}) {
        if (isHeld) input.Feed({.Kind = What::TouchUp, .Place = middle});
        isHeld = false;
        return;
    }
    if (!isHeld) input.Feed({.Kind = What::TouchDown, .Place = middle});
    input.Feed({.Kind = What::TouchMove, .Place = middle + way * 100});
    isHeld = true;
}

Fight Play(int stageId, Player player, uint64_t seed)
{
    const auto folder = std::filesystem::temp_directory_path() / engine::Format("balance-{0}", int(::getpid()));
    engine::RunOptions options{.HasWindow = false, .Seed = seed, .Date = engine::DateTime(2024, 5, 1, 10)};
    options.DataFolder = folder.string();
    options.Content = {"build/assets"};
    options.Begin = GameEntry::Begin;
    Fight fight;
    {
        engine::App app(std::move(options));
        const auto runTo = [&](const std::function<bool()>& isThere, const std::function<void()>& act = {}) {
            for (int frame = 0; frame < 60 * 600 && !isThere(); ++frame) {
                if (act) act();
                app.Frame(1 / 60.f);
                if (frame % 30 == 0 && The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
            }
        };
        runTo([&] { return app.Procedures().Is<ProcedureMenu>() && The<engine::Forms>().Find(UIFormId::MenuForm); });
        The<ChapterManager>().SetCurrentStage(stageId);
        engine::Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        runTo([&] { return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr; });
        const double began = The<engine::Clock>().Game();
        std::vector<Enemy*> near;
        std::vector<RoleBase*> heroes;
        bool isHeld = false;
        float weakest = 1;
        runTo([&] { return The<BattleManager>().IsBattleFinish(); },
              [&] {
                  auto& team = The<BattleManager>().Battle().BattleRoleGroup();
                  heroes = team.GetAllAliveRoles();
                  weakest = 1;
                  for (const RoleBase* hero : heroes) weakest = std::min(weakest, hero->HpRatio());
                  if (player == Player::StepsBack && !heroes.empty()) Steer(Retreat(*heroes.front(), near), isHeld);
              });
        fight.Won = The<BattleManager>().Battle().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS;
        fight.Fell = 2 - int(heroes.size());
        fight.Health = fight.Fell > 0 ? 0 : weakest;
        fight.Seconds = float(The<engine::Clock>().Game() - began);
    }
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    return fight;
}

}

int main(int count, char** arguments)
{
    constexpr std::array stages{1011, 1021, 1031, 1041, 1051};
    constexpr const char* wanted[][2] = {{"wins, 96 %", "wins, 85 %"},
                                         {"wins, 94 %", "wins, 62 %"},
                                         {"wins, 73 %", "wins 15 of 100"},
                                         {"wins, 57 %", "loses"},
                                         {"wins 99 of 100", "loses"}};
    const int fights = count > 1 ? engine::ToInt(arguments[1]) : 100;
    const int workers = int(std::max(std::thread::hardware_concurrency(), 1u));
    std::printf("%-6s %-13s %6s %8s %8s %6s   %s\n", "stage", "player", "won", "seconds", "health", "fell", "wanted");
    for (size_t stage = 0; stage < stages.size(); ++stage) {
        for (const Player player : {Player::StepsBack, Player::StandsStill}) {
            int ends[2];
            if (::pipe(ends) != 0) return 1;
            std::fflush(stdout);
            for (int worker = 0; worker < workers; ++worker) {
                if (::fork() != 0) continue;
                engine::ListenToLog([](const engine::LogLine&) {});
                for (int i = worker; i < fights; i += workers) {
                    const Fight fight = Play(stages[stage], player, uint64_t(i) + 1);
                    if (::write(ends[1], &fight, sizeof fight) != sizeof fight) ::_exit(1);
                }
                ::_exit(0);
            }
            ::close(ends[1]);
            Fight sum, fight;
            int played = 0;
            for (; ::read(ends[0], &fight, sizeof fight) == sizeof fight; ++played) {
                sum.Won += fight.Won, sum.Fell += fight.Fell;
                sum.Seconds += fight.Seconds, sum.Health += fight.Health;
            }
            ::close(ends[0]);
            while (::wait(nullptr) > 0) {}
            const float n = float(std::max(played, 1));
            std::printf("%-6d %-13s %5.0f%% %8.0f %7.0f%% %6.2f   %s\n", stages[stage],
                        player == Player::StepsBack ? "steps back" : "stands still", float(sum.Won) / n * 100,
                        sum.Seconds / n, sum.Health / n * 100, float(sum.Fell) / n, wanted[stage][int(player)]);
        }
    }
    return 0;
}
