#include "balance/enemies.h"

#include "balance/travel.h"
#include "engine/app/entity.h"
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/fighters.h"
#include "game/dev/steer.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

using namespace game;
using engine::The;
using engine::Vec3;

namespace {

constexpr float Longest = 90; // seconds until a fight is stopped

struct Kind {
    int Id = 0, Stage = 0;
};
struct Meeting {
    int Kind = 0;
    // IsLeaving: the leader leaves red ground. HasRed: the enemy marks the ground red where it will hit.
    bool IsLeaving = false, HasRed = false;
    float Seconds = 0, Distance = 0; // seconds until the enemy died; its average distance from the leader in metres
    // Lost health per minute, of the leader and of the whole team. 1: the full health of one hero.
    float Lost = 0, Team = 0;
};

bool IsGroundRed()
{
    const auto all = The<engine::Entities>().InGroup("Skill");
    return std::any_of(all.begin(), all.end(),
                       [](const engine::Entity* entity) { return dynamic_cast<const ShowSkillRange*>(entity); });
}

int Create(int kind, float angle) // creates an enemy 8 m from the team; returns the id of the entity
{
    const auto data = engine::MakePooled<EnemyData>(kind);
    data->Position = The<BattleManager>().GetMainRolePoint() + engine::AngleAxis(angle, engine::Up) * Vec3{0, 0, 8};
    data->BeCreateType = EnemyBeCreateType::TRIGGER; // the enemy acts at once
    The<BattleManager>().BattleEnemyManager().CreateSingleEnemy(data);
    return data->Id;
}

Meeting Meet(Game& game, int kind, bool isLeaving)
{
    Meeting told{.Kind = kind, .IsLeaving = isLeaving};
    auto& enemies = The<BattleManager>().BattleEnemyManager();
    enemies.StopCreateEnemy();
    for (Enemy* other : enemies.GetAllEnemy()) other->HideSelf(true);
    for (int i = 0; i < 10; ++i) Create(1101, 18 + float(i) * 36);
    const engine::Ref<Enemy> enemy = CallEnemy(game, kind);
    const double began = The<engine::Clock>().Game();
    const auto now = [began] { return float(The<engine::Clock>().Game() - began); };
    int frames = 0;
    RoleBase* leader = The<BattleManager>().GetMainRole();
    int before = leader->CurHp();
    std::map<const RoleBase*, int> team;
    for (; enemy && !enemy->IsDead() && now() < Longest; ++frames) {
        Steer(isLeaving ? DirectionOutOfDanger() : engine::Vec2());
        told.HasRed = told.HasRed || IsGroundRed();
        game.Frame();
        leader = The<BattleManager>().GetMainRole();
        if (!leader) break;
        told.Lost += float(std::max(before - leader->CurHp(), 0)) / float(leader->MaxHp());
        for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
            const auto had = team.emplace(hero, hero->CurHp()).first;
            told.Team += float(std::max(had->second - hero->CurHp(), 0)) / float(hero->MaxHp());
            if (hero->HpRatio() < 0.5f) hero->GetRoleData().AddHP(hero->MaxHp() / 2); // heal, so that no hero dies
            had->second = hero->CurHp();
        }
        before = leader->CurHp();
        if (enemy) told.Distance += Distance(enemy->Object().Position(), leader->Object().Position());
    }
    Steer({});
    told.Seconds = now();
    told.Distance /= float(std::max(frames, 1));
    for (float* lost : {&told.Lost, &told.Team}) *lost *= 60 / std::max(told.Seconds, 1.f);
    return told;
}

}

Enemy* CallEnemy(Game& game, int kind, float angle)
{
    const int id = Create(kind, angle);
    Enemy* come = nullptr;
    // Wait until the enemy fights: bosses first make an entrance.
    for (int frame = 0; frame < 20 * 60 && !(come && come->IsActive()); ++frame) {
        game.Frame();
        come = The<engine::Entities>().Find<Enemy>(id);
    }
    return come;
}

bool MeetEnemies(int fights, std::vector<int> wanted)
{
    std::vector<Kind> kinds;
    PlayRuns<Kind>(1, kinds, [&](int, const auto& tell) {
        Game game(1);
        game.ToLobby();
        for (const auto* row : engine::Rows<DRMonsterManual>().All()) {
            const bool isWanted = Contains(wanted, row->UnlockMonsterId);
            if (wanted.empty() || isWanted) tell({row->UnlockMonsterId, row->UnlockStageId});
        }
    });
    std::vector<int> streets;
    for (const Kind& kind : kinds)
        if (!IsMission(kind.Stage)) streets.push_back(kind.Stage);
    const engine::TemporaryFolder saves;
    if (!streets.empty() && Travel(saves.Path, streets).empty()) return false;
    std::vector<Meeting> told;
    const bool hasSucceeded = PlayRuns<Meeting>(int(kinds.size()) * fights * 2, told, [&](int run, const auto& tell) {
        const Kind kind = kinds[size_t(run / 2 / fights)];
        InFight(saves.Path, kind.Stage, run / 2 % fights, Tactic::StandsStill,
                [&](Game& game) { tell(Meet(game, kind.Id, run % 2 == 1)); });
    });

    std::map<int, std::array<Meeting, 2>> all;
    for (const Meeting& one : told) {
        Meeting& sum = all[one.Kind][one.IsLeaving];
        sum.Seconds += one.Seconds / float(fights);
        sum.Distance += one.Distance / float(fights);
        sum.Lost += one.Lost / float(fights);
        sum.Team += one.Team / float(fights);
        sum.HasRed = sum.HasRed || one.HasRed;
    }
    std::printf("%-8s %8s %9s %10s %12s %12s  %-15s alike\n", "kind", "seconds", "distance", "team, %", "stands, %",
                "leaves, %", "wanted");
    for (const auto& [id, both] : all) {
        const Meeting& still = both[0];
        std::string alike;
        for (const auto& [other, its] : all) {
            const auto isLike = [](float a, float b) { return std::abs(a - b) < 0.08f * std::max(a, b); };
            if (other != id && isLike(its[0].Seconds, still.Seconds) && isLike(its[0].Distance, still.Distance) &&
                isLike(its[0].Lost, still.Lost))
                alike += engine::Format(" {0}", other);
        }
        // Whether leaving the red ground avoids damage can only be judged for enemies that mark the ground red before
        // they hit.
        const bool hasRed = still.HasRed || both[1].HasRed;
        const char* wish = !hasRed ? "no red ground" : both[1].Lost > still.Lost / 3 ? "a third: NO" : "a third";
        std::printf("%-8d %8.1f %9.1f %10.0f %12.0f %12.0f  %-15s%s\n", id, still.Seconds, still.Distance,
                    still.Team * 100, still.Lost * 100, both[1].Lost * 100, wish, alike.c_str());
    }
    return hasSucceeded;
}
