/*
 * Compares heroes by letting the game fight two fixed stages with each of them beside Daric. A
 * hero has two sets of runs: plain fights, which give the share won and the duration, and measured
 * fights, in which both heroes are kept alive while damage, healing and stopped enemies are added
 * up frame by frame. CompareHeroes hands out the runs, sums their records by hero and prints a
 * table. In a measured run the counting classes must be registered before the battle begins,
 * because MeasureHero reads the damage received from them.
 */
#include "balance/heroes.h"

#include "engine/app/entity.h"
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "game/battle/actors/role1001_daric.h"
#include "game/battle/actors/role1002_jarrow.h"
#include "game/battle/actors/role1004_daisy.h"
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/actors/role1006_mr_v.h"
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/actors/role1010_rosalia.h"
#include "game/battle/actors/role1011_talon.h"
#include "game/battle/actors/role1017_lycuris.h"
#include "game/battle/actors/role1018_orissa.h"
#include "game/battle/actors/role1019_jessyca.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001, Julia = 1007;
constexpr struct {
    int Id, Level; // Id: stage; Level: level of the two heroes, so that they are as strong as the usual three
} Stages[] = {{1081, 14}, {1101, 16}};
constexpr float MaxFightSeconds = 120; // seconds after which a fight is not measured any more

// Count gives the size of Record's Values and must stay last.
enum Statistic { CrowdDamage, EliteDamage, Healing, ReceivedDamage, StoppedEnemies, Count };
// In the order of Statistic: headings and values are matched by position alone.
constexpr const char* Names[] = {"crowds", "elites", "healing", "hits taken", "stopped"};

// What one run sends, and also the sum for one hero. A plain run fills Won, Fights and Seconds, a
// measured one fills Values, and the rest stays 0, so both can be added together.
struct Record {
    int Hero = 0, Won = 0, Fights = 0;
    float Seconds = 0;
    std::array<float, Count> Values{}; // per second: damage to enemies, healing, damage received, stunned enemies
};

// Adds up damage before the hero's own defences reduce it, so that heroes who attract many attacks are recognised.
struct DamageCounter {
    float Total = 0;
};
// Adds the counter to a hero's class as a second base that does not depend on the template, so
// that MeasureHero can read it without knowing which hero it has.
template <class Role>
struct CountingRole : Role, DamageCounter {
    void ApplyDamage(const Hit& hit) override
    {
        Total += float(hit->Damage);
        Role::ApplyDamage(hit);
    }
    bool BearDamage(RoleBase& other, const Hit& hit) override // also counts damage taken for other heroes
    {
        // Taken before the call: if the hero's own BearDamage passes the hit on to ApplyDamage,
        // that has already added it. Overwriting Total counts the hit once either way.
        const float total = Total + float(hit->Damage);
        const bool isHis = Role::BearDamage(other, hit);
        if (isHis) Total = total;
        return isHis;
    }
};
template <class... Role>
void RegisterCountingRoles()
{
    (The<engine::EntityClasses>().Add(
         {engine::Name{engine::TypeName<Role>()}, &Role::Kind,
          []() -> std::unique_ptr<engine::Entity> { return std::make_unique<CountingRole<Role>>(); }}),
     ...);
}

bool IsAttackingDecoy(const Enemy& enemy) // true: the enemy attacks a decoy instead of the heroes
{
    const engine::SceneObject* wanted = enemy.CharmObject.Get();
    return wanted && !wanted->Get<RoleBase>();
}

// Measures the hero in a fight beside Daric, who does nothing. Both are healed before they die.
void MeasureHero(Game& game, Record& record)
{
    BattleModeBase& battle = The<BattleManager>().Battle();
    RoleBase& hero = *battle.BattleRoleGroup().GetRoleById(record.Hero);
    RoleBase& daric = *battle.BattleRoleGroup().GetRoleById(Daric);
    const StatusHold idle[] = {daric.Hold(StatusEffect::CannotAttack), daric.Hold(StatusEffect::CannotCast)};
    // Health of the enemies that the hero may have hurt, by entity id. Second value: true for elites and bosses.
    std::map<int, std::pair<int, bool>> health;
    std::map<RoleBase*, int> team{{&hero, hero.CurHp()}, {&daric, daric.CurHp()}};
    const double began = The<engine::Clock>().GameTime();
    const auto now = [began] { return float(The<engine::Clock>().GameTime() - began); };
    float last = 0;
    // Measures in game time, so the speed of the machine does not matter.
    while (!The<BattleManager>().IsBattleFinish() && now() < MaxFightSeconds) {
        game.Frame(Tactic::StepsBack);
        const float elapsed = now() - last;
        last = now();
        std::map<int, std::pair<int, bool>> remaining;
        for (const Enemy* enemy : battle.BattleEnemyManager().GetAllEnemy()) {
            if (enemy->IsDead()) continue;
            const EnemyType kind = enemy->EnemyKind().value_or(EnemyType::NORMAL);
            remaining[enemy->Id()] = {enemy->CurHp(), kind == EnemyType::ELITE || kind == EnemyType::BOSS};
            // Adds the time for each stopped enemy: three enemies stunned for 2 s give 6. Divided
            // by the duration, this becomes the average number of enemies stopped at once.
            if (!enemy->IsCanMove() || enemy->Has(StatusEffect::Frozen) || enemy->Has(StatusEffect::Dizzy) ||
                enemy->IsInAir() || enemy->IsBeStopTime() || enemy->Has(StatusEffect::Paralysed) ||
                IsAttackingDecoy(*enemy))
                record.Values[StoppedEnemies] += elapsed;
        }
        // Damage is the health lost since the previous frame. An enemy who is dead or gone counts
        // with what he had left: from 80 to 30 gives 50, and then his absence gives 30. One who
        // has just appeared counts from the next frame on.
        for (const auto& [id, before] : health) {
            const auto current = remaining.find(id);
            const int lost = before.first - (current == remaining.end() ? 0 : current->second.first);
            if (lost > 0) record.Values[before.second ? EliteDamage : CrowdDamage] += float(lost);
        }
        health = std::move(remaining);
        // The order matters: the change is read first, then the hero is topped up, and the new
        // health is stored last, so that this help never counts as healing. With 300 of 900 he
        // gets 300, and the next frame compares with 600. Damage and healing within one frame are
        // offset against each other.
        for (auto& [member, before] : team) {
            const int change = member->CurHp() - before;
            if (change > 0) record.Values[Healing] += float(change);
            if (member->HpRatio() < 0.35f) member->GetRoleData().AddHP(member->MaxHp() / 3);
            before = member->CurHp();
        }
    }
    // Throws if the hero was not created as a CountingRole.
    record.Values[ReceivedDamage] = dynamic_cast<DamageCounter&>(hero).Total;
    // At least one second, so that a battle which is over at once does not divide by zero.
    for (float& value : record.Values) value /= std::max(last, 1.f);
}

bool CanFight(const DRNewRoleBase& hero)
{
    // Daric is already the partner in each fight. The others need a class named after their id,
    // such as "Role1007".
    return hero.Id != Daric && The<engine::EntityClasses>().Find(engine::Format("Role{0}", hero.Id));
}

}

bool CompareHeroes(int fights, std::vector<int> heroes)
{
    // The tables are read within a run of its own, once its game has reached the lobby.
    if (heroes.empty()) {
        PlayRuns<int>(1, heroes, [](int, const auto& send) {
            Game game(1);
            game.WaitForLobby();
            for (const DRNewRoleBase* hero : engine::Rows<DRNewRoleBase>().All()) {
                if (CanFight(*hero)) send(hero->Id);
            }
        });
    }
    // Twice, for the plain and the measured fights. With 3 fights a hero has 2 * 3 * 2 = 12 runs.
    // Run 19 is then the second hero's: 19 % 2 picks the second stage, and 19 % 12 / 2 = 3 is the
    // first measured fight, with seed 4.
    const int stages = int(std::size(Stages)), each = stages * fights * 2;
    std::vector<Record> records;
    const bool hasSucceeded = PlayRuns<Record>(int(heroes.size()) * each, records, [&](int run, const auto& send) {
        Record record{.Hero = heroes[size_t(run / each)]};
        const auto [stage, level] = Stages[run % stages];
        const int fight = run % each / stages;
        Game game(uint64_t(fight) + 1);
        game.WaitForLobby();
        const bool isMeasured = fight >= fights;
        if (isMeasured)
            RegisterCountingRoles<Role1001, Role1002, Role1004, Role1005, Role1006, Role1007, Role1008, Role1009,
                                  Role1010, Role1011, Role1017, Role1018, Role1019>();
        game.ToBattle(stage, {Daric, record.Hero}, level);
        if (isMeasured) {
            MeasureHero(game, record);
        } else {
            const Fight end = game.PlayFight(Tactic::StepsBack);
            record.Won = end.Won;
            record.Fights = 1;
            record.Seconds = end.Seconds;
        }
        send(record);
    });

    std::map<int, Record> all;
    for (const Record& one : records) {
        Record& sum = all[one.Hero];
        sum.Won += one.Won;
        sum.Fights += one.Fights;
        sum.Seconds += one.Seconds;
        // Only the measured runs have values, and there are stages * fights of them for a hero, so
        // this sum is their average.
        for (size_t i = 0; i < Count; ++i) sum.Values[i] += one.Values[i] / float(stages * fights);
    }
    const auto seconds = [&all](int hero) { return all[hero].Seconds / float(std::max(all[hero].Fights, 1)); };
    // Asked beforehand, since all[Julia] would otherwise add an empty row for her.
    const bool hasJulia = all.contains(Julia);
    std::printf("%-8s %6s %8s %8s", "hero", "won", "seconds", "Julia's");
    for (const char* name : Names) std::printf(" %12s", name);
    std::printf("   per second; * one of the four highest values\n");
    for (const auto& [hero, record] : all) {
        // Below 1 in Julia's column means shorter fights than hers; lost fights count too.
        std::printf("%-8d %5.0f%% %8.0f %8.2f", hero, float(record.Won) / float(std::max(record.Fights, 1)) * 100,
                    seconds(hero), hasJulia ? seconds(hero) / seconds(Julia) : 0);
        for (size_t i = 0; i < Count; ++i) {
            // Counts strictly higher values, so equal ones share a star: of 9, 7, 7, 5, 5 and 3,
            // all but the 3 get one.
            const auto better = std::count_if(
                all.begin(), all.end(), [&](const auto& other) { return other.second.Values[i] > record.Values[i]; });
            std::printf(" %11.1f%c", record.Values[i], better < 4 && record.Values[i] > 0 ? '*' : ' ');
        }
        std::printf("\n");
    }
    return hasSucceeded;
}
