/*
 * Measures how kinds of enemies do against a team, with a leader who stands still and with one who
 * walks out of danger, and prints a table. A first run collects the kinds and their stages, then
 * saves are made for the chapter stages, and then a batch of runs plays the fights, each sending
 * its record back. The records are averaged by kind and way of playing before they are printed.
 * The run number alone selects kind, save and way of playing, so the number of runs and the
 * divisions in the callback must change together.
 */
#include "balance/enemies.h"

#include "balance/player_saves.h"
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

constexpr float MaxFightSeconds = 90; // seconds until a fight is stopped

struct Kind {
    int Id = 0, Stage = 0;
};
// Holds one fight, and in CompareEnemies also the average of several, to which each fight adds its
// share.
struct FightRecord {
    int Kind = 0;
    // IsLeaving: the leader leaves red ground. HasRed: the enemy marks the ground red where it will hit.
    bool IsLeaving = false, HasRed = false;
    float Seconds = 0, Distance = 0; // seconds until the enemy died; its average distance from the leader in metres
    // Lost health per minute, of the leader and of the whole team. 1: the full health of one hero.
    float LeaderDamage = 0, TeamDamage = 0;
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
    // The offset of 8 m along z is turned around the vertical axis, so angle 0 leaves it as it is.
    data->Position = The<BattleManager>().GetMainRolePoint() + engine::AngleAxis(angle, engine::Up) * Vec3{0, 0, 8};
    data->BeCreateType = EnemyBeCreateType::TRIGGER; // the enemy acts at once
    The<BattleManager>().BattleEnemyManager().CreateSingleEnemy(data);
    return data->Id;
}

FightRecord MeasureFight(Game& game, int kind, bool isLeaving)
{
    FightRecord record{.Kind = kind, .IsLeaving = isLeaving};
    auto& enemies = The<BattleManager>().BattleEnemyManager();
    // The order matters: first no new enemies, then the present ones are hidden, and only then are
    // the wanted ones created, which would otherwise be hidden too.
    enemies.StopCreateEnemy();
    for (Enemy* other : enemies.GetAllEnemy()) other->HideSelf(true);
    // The ten stand at 18, 54 and so on up to 342 degrees, which leaves a gap around 0, where
    // SpawnEnemy puts the measured enemy.
    for (int i = 0; i < 10; ++i) Create(1101, 18 + float(i) * 36);
    const engine::Ref<Enemy> enemy = SpawnEnemy(game, kind);
    // Taken after SpawnEnemy has waited, so the entrance of a boss does not count as fighting
    // time.
    const double began = The<engine::Clock>().GameTime();
    const auto now = [began] { return float(The<engine::Clock>().GameTime() - began); };
    int frames = 0;
    RoleBase* leader = The<BattleManager>().GetMainRole();
    int before = leader->CurHp();
    std::map<const RoleBase*, int> team;
    for (; enemy && !enemy->IsDead() && now() < MaxFightSeconds; ++frames) {
        Steer(isLeaving ? DirectionOutOfDanger() : engine::Vec2());
        record.HasRed = record.HasRed || IsGroundRed();
        game.Frame();
        // Fetched again because the frame may have changed or removed the leader.
        leader = The<BattleManager>().GetMainRole();
        if (!leader) break;
        // Only losses count: a drop from 800 to 750 with a maximum of 1000 adds 0.05, while a gain
        // adds 0.
        record.LeaderDamage += float(std::max(before - leader->CurHp(), 0)) / float(leader->MaxHp());
        for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
            // emplace keeps an existing entry. A hero seen for the first time enters with his
            // present health and so adds no damage yet.
            const auto had = team.emplace(hero, hero->CurHp()).first;
            record.TeamDamage += float(std::max(had->second - hero->CurHp(), 0)) / float(hero->MaxHp());
            if (hero->HpRatio() < 0.5f) hero->GetRoleData().AddHP(hero->MaxHp() / 2); // heal, so that no hero dies
            // Read after the healing. If a hero with 450 of 1000 is healed to 950 and 450 stayed
            // here, a following hit down to 900 would not be counted.
            had->second = hero->CurHp();
        }
        before = leader->CurHp();
        if (enemy) record.Distance += Distance(enemy->Object().Position(), leader->Object().Position());
    }
    Steer({});
    record.Seconds = now();
    record.Distance /= float(std::max(frames, 1));
    // Turns the sum into a rate: half a hero's health lost in 30 s gives 0.5 * 60 / 30 = 1 per
    // minute. Fights shorter than a second count as one second, which also avoids a division by
    // zero.
    for (float* lost : {&record.LeaderDamage, &record.TeamDamage}) *lost *= 60 / std::max(record.Seconds, 1.f);
    return record;
}

}

Enemy* SpawnEnemy(Game& game, int kind, float angle)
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

bool CompareEnemies(int fights, std::vector<int> wanted)
{
    std::vector<Kind> kinds;
    PlayRuns<Kind>(1, kinds, [&](int, const auto& send) {
        Game game(1);
        game.WaitForLobby();
        for (const auto* row : engine::Rows<DRMonsterManual>().All()) {
            const bool isWanted = Contains(wanted, row->UnlockMonsterId);
            // An empty list selects all rows; a wanted id that the table lacks is left out
            // silently.
            if (wanted.empty() || isWanted) send({row->UnlockMonsterId, row->UnlockStageId});
        }
    });
    std::vector<int> chapterStages;
    for (const Kind& kind : kinds)
        if (!IsMission(kind.Stage)) chapterStages.push_back(kind.Stage);
    // Must live until the fights below are over, because they start from its saves.
    const engine::TemporaryFolder saves;
    // Missions need no saves here, so with missions only this step is skipped instead of being
    // taken for a failure.
    if (!chapterStages.empty() && CreateSaves(saves.Path, chapterStages).empty()) return false;
    std::vector<FightRecord> records;
    const bool hasSucceeded =
        PlayRuns<FightRecord>(int(kinds.size()) * fights * 2, records, [&](int run, const auto& send) {
            // With 3 fights, run 7 gives 7 / 2 / 3 = 1, the second kind, and 7 / 2 % 3 = 0. Runs 6
            // and 7 form a pair that differs only in the steering; the odd one leaves red ground.
            const Kind kind = kinds[size_t(run / 2 / fights)];
            StartFight(saves.Path, kind.Stage, run / 2 % fights, Tactic::StandsStill,
                       [&](Game& game) { send(MeasureFight(game, kind.Id, run % 2 == 1)); });
        });

    std::map<int, std::array<FightRecord, 2>> all;
    for (const FightRecord& record : records) {
        FightRecord& sum = all[record.Kind][record.IsLeaving];
        // Adding shares gives the average: 20 s and 30 s in two fights add 10 and 15. A run that
        // sent no record counts as zero.
        sum.Seconds += record.Seconds / float(fights);
        sum.Distance += record.Distance / float(fights);
        sum.LeaderDamage += record.LeaderDamage / float(fights);
        sum.TeamDamage += record.TeamDamage / float(fights);
        sum.HasRed = sum.HasRed || record.HasRed;
    }
    std::printf("%-8s %8s %9s %10s %12s %12s  %-15s alike\n", "kind", "seconds", "distance", "team, %", "stands, %",
                "leaves, %", "wanted");
    for (const auto& [id, both] : all) {
        const FightRecord& still = both[0];
        std::string alike;
        for (const auto& [other, its] : all) {
            // Alike means less than 8% of the larger value apart: 50 and 47 are (3 < 4), 50 and 45
            // are not.
            const auto isLike = [](float a, float b) { return std::abs(a - b) < 0.08f * std::max(a, b); };
            if (other != id && isLike(its[0].Seconds, still.Seconds) && isLike(its[0].Distance, still.Distance) &&
                isLike(its[0].LeaderDamage, still.LeaderDamage))
                alike += engine::Format(" {0}", other);
        }
        // Whether leaving the red ground avoids damage can only be judged for enemies that mark the ground red before
        // they hit.
        const bool hasRed = still.HasRed || both[1].HasRed;
        // Leaving must cut the damage to a third or less: from 0.9, a value of 0.25 passes and 0.4
        // gives NO.
        const char* wish = !hasRed                                         ? "no red ground"
                           : both[1].LeaderDamage > still.LeaderDamage / 3 ? "a third: NO"
                                                                           : "a third";
        std::printf("%-8d %8.1f %9.1f %10.0f %12.0f %12.0f  %-15s%s\n", id, still.Seconds, still.Distance,
                    still.TeamDamage * 100, still.LeaderDamage * 100, both[1].LeaderDamage * 100, wish,
                    alike.c_str());
    }
    // The table is printed even if a run failed; only this result tells the caller.
    return hasSucceeded;
}
