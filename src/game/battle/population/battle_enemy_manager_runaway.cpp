/*
 * Spawns enemies when triggers of the scene fire, in two separate ways. PlanOf turns the table row
 * into an EnemyPlan, from which the base class spawns the attacking groups. Clusters bypass the
 * plan: Init subscribes to their own event, CreateTriggerStackEnemyAll finds the trigger in the
 * row, and CreateTriggerStackEnemy places the enemies one by one. The row is kept by reference and
 * read during the battle, so it must outlive the manager.
 */
#include "game/battle/population/battle_enemy_manager_runaway.h"

#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/common_utility.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"

#include <algorithm>

namespace game {

BattleEnemyManagerRunaway::BattleEnemyManagerRunaway(BattleModeBase& battle, const DRBattleBaseRunaway& row)
    : BattleEnemyManagerBase(battle), m_Row(row)
{}

EnemyPlan BattleEnemyManagerRunaway::PlanOf(const DRBattleBaseRunaway& row)
{
    EnemyPlan plan;
    // Reversed, because the last entry for a trigger applies in an EnemyPlan, but the first one in this mode's table.
    plan.Triggers.assign(row.TriggerRefresh.rbegin(), row.TriggerRefresh.rend());
    // With three libraries in the row the plan holds four, so unless AreTriggersAlike is set, the
    // test time < libraries in CreateTriggerEnemy lets triggers 1 to 3 pass, and they read entries
    // 0 to 2.
    plan.TriggerLibraries = row.TriggerRefreshLib;
    plan.TriggerLibraries.emplace_back(); // an empty library, because the last one is never used
    plan.MaxActive = GameConfig().BATTLE_ENEMY_MAX_LIMIT;
    return plan;
}

std::set<int> BattleEnemyManagerRunaway::Monsters() const
{
    // The plan covers only the attacking groups, so the cluster libraries are added here; the set
    // keeps a monster that occurs in several libraries once.
    std::set<int> ids = Plan().Monsters();
    for (const auto* libraries : {&m_Row.TriggerStackNormalLib, &m_Row.TriggerStackEliteLib}) {
        for (const IntLists& library : *libraries) {
            for (const Ints& entry : library) ids.insert(entry.at(0));
        }
    }
    return ids;
}

void BattleEnemyManagerRunaway::Init(EnemyPlan plan)
{
    BattleEnemyManagerBase::Init(std::move(plan));
    m_Spawning.On<BattleEnemyTriggerStackCreateRequestEventArgs>(
        [this](const auto& event) { CreateTriggerStackEnemyAll(event.TriggerPoint, event.BornInfoList); });
}

void BattleEnemyManagerRunaway::CreateTriggerStackEnemyAll(const std::string& triggerPointName,
                                                           const std::vector<MonsterBornRelatedInfo>& bornInfoList)
{
    const TextLists& groups = m_Row.TriggerStackGroup;
    // An entry holds the trigger's name, the number of normal enemies and the number of elites.
    // Its position also selects the library in both library lists, so the three tables must keep
    // the same order.
    const auto group = std::find_if(groups.begin(), groups.end(),
                                    [&](const Texts& entry) { return entry.at(0) == triggerPointName; });
    if (group == groups.end()) return;
    const size_t index = size_t(group - groups.begin());
    for (const MonsterBornRelatedInfo& born : bornInfoList) {
        const auto spawn = [&](int count, const std::vector<IntLists>& libraries) {
            if (count < 1) return;
            // The routine goes on after this call, so born is copied, while the library can stay a
            // reference because it belongs to m_Row.
            m_Spawning.Run([this, count, born, &library = libraries.at(index)] {
                return CreateTriggerStackEnemy(count, library, born);
            });
        };
        spawn(ToInt(group->at(1)), m_Row.TriggerStackNormalLib);
        spawn(ToInt(group->at(2)), m_Row.TriggerStackEliteLib);
    }
}

// Elites spawn at the first point of the group of spawn points, other enemies at the following points.
Routine BattleEnemyManagerRunaway::CreateTriggerStackEnemy(int count, const IntLists& library,
                                                           MonsterBornRelatedInfo born)
{
    for (int i = 0; i < count; ++i) {
        const int id = CommonUtility::GetWeightID(library);
        // A drawn id of 0 ends the whole run, not just this enemy.
        if (id == 0) co_return;
        const auto data = MakeData(id);
        data->BeCreateType = EnemyBeCreateType::TRIGGER;
        data->BronType = born.bornType;
        data->RallyType = born.rallyType;
        data->RallyPointName = born.rallyPointName;
        data->ClusterType = born.clusterType;
        data->ClusterPoint = born.clusterPoint;
        data->SeekDistance = born.SeekDistance;
        data->GnawCorpse = born.GnawCorpsePoint;
        data->IsCanKnockDown = false;
        const bool isElite = data->EnemyType == EnemyType::ELITE;
        // Four normal enemies take points 1 to 4, so the group needs at least five points;
        // GetStackBornPos fails otherwise.
        data->Position = GetStackBornPos(born.bornGroupName, isElite ? 0 : i + 1);
        if (isElite)
            data->Rotation =
                engine::LookRotation((The<BattleManager>().TeamPosition() - data->Position).Horizontal());
        CreateSingleEnemy(data);
        co_await Seconds{0.1f};
    }
}

Vec3 BattleEnemyManagerRunaway::GetStackBornPos(const std::string& bornGroupName, int index) const
{
    const std::vector<Vec3>* points = m_SpawnPoints.Group(bornGroupName);
    if (!points) engine::Fail("场景中找不到{0}出生点组！", bornGroupName);
    if (index >= int(points->size())) engine::Fail("场景中[{0}]配置点小于[聚落怪]配置的怪物数量！", bornGroupName);
    return (*points)[size_t(index)];
}

}
