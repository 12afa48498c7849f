/*
 * Replays a numbered fight and prints a line for each second of game time, then the result. The
 * fight begins from saves made for the stage, and a callback run with the frames of the game reads
 * the leader, the team and the surroundings while PlayFight drives the player. The callback has to
 * be set before PlayFight, which returns after the fight is over.
 */
#include "balance/watch.h"

#include "balance/player_saves.h"
#include "engine/base/clock.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "players/stages.h"

#include <algorithm>
#include <cstdio>

using namespace game;
using engine::The;
using engine::Vec3;

namespace {

void PrintTeam(BattleModeBase& battle)
{
    for (const RoleBase* hero : battle.BattleRoleGroup().GetAllAliveRoles())
        std::printf("  %d+%d %3.0f%%", hero->GetRoleData().TypeId, hero->GetRoleData().RoleAttrStrengthLevel,
                    hero->HpRatio() * 100);
}

void PrintAround(BattleModeBase& battle, Vec3 leaderPosition)
{
    constexpr float Near = 3, Screen = 11; // metres from the leader: enemies that count as near; edge of the screen
    // Dead enemies can still be in the list, so they are left out of the count. The smaller circle
    // lies inside the larger one: an enemy 2 m away counts in both numbers.
    const auto within = [&](float distance) {
        const auto others = battle.BattleEnemyManager().GetEnemyBySight(leaderPosition, distance);
        return int(std::count_if(others.begin(), others.end(), [](const Enemy* enemy) { return !enemy->IsDead(); }));
    };
    std::printf("   %d near, %d in sight", within(Near), within(Screen));
    for (const GuidePoint& point : battle.AirDrops().GetCurrentAirDropPositionDict())
        std::printf(", crate %.0f m", Distance(point.Position.Horizontal(), leaderPosition));
    for (const GuidePoint& point : battle.RoleCompose().GetAllRoleComposeEntityPos())
        std::printf(", friend %.0f m", Distance(point.Position.Horizontal(), leaderPosition));
}

}

void Watch(int stage, Tactic tactic, int number)
{
    const engine::TemporaryFolder saves;
    // Missions get no saves of their own here. For other stages an empty answer means that there
    // is nothing to start from, so nothing is printed.
    if (!IsMission(stage) && CreateSaves(saves.Path, {stage}).empty()) return;
    // The caller counts fights from 1, StartFight from 0.
    StartFight(saves.Path, stage, number - 1, tactic, [&](Game& game) {
        BattleModeBase& battle = The<BattleManager>().Battle();
        const double began = The<engine::Clock>().GameTime();
        int seconds = 0;
        game.EachFrame = [&] {
            const RoleBase* leader = The<BattleManager>().GetMainRole();
            if (!leader || The<BattleManager>().IsBattleFinish()) return;
            // Prints at most one line per frame. The number rises with each printed line, so after
            // a wait without a leader the lines catch up frame by frame, and their seconds lag
            // behind the clock until then.
            if (The<engine::Clock>().GameTime() - began < seconds) return;
            const Vec3 leaderPosition = leader->Object().Position().Horizontal();
            std::printf("%3d s  at %5.1f %5.1f", seconds++, leaderPosition.X, leaderPosition.Z);
            PrintTeam(battle);
            PrintAround(battle, leaderPosition);
            std::printf("\n");
        };
        const Fight fight = game.PlayFight(tactic);
        std::printf("%s, %s: %s after %.0f s, health %.0f %%, found %d\n", Title(stage).c_str(), ::Name(tactic),
                    fight.Won ? "won" : "lost", fight.Seconds, fight.Health * 100, fight.CollectedItems);
    });
}
