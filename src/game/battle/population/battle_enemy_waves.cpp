/*
 * Turns an EnemyPlan into enemies and keeps the battle's count of expected enemies in step with
 * what really spawns. WavePolicy gives the WaveRunner its callbacks, through which the runner
 * reaches CreateWaveEnemy. CreateFirstGroup takes its numbers from the first wave, and
 * CreateTriggerEnemy starts a timed routine for each accepted trigger. Enemies that were counted
 * but cannot be created are reported through CountMissingEnemy, since otherwise the battle could
 * wait for kills that cannot happen.
 */
#include "engine/base/random.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/common_utility.h"
#include "game/data/config/game_config.h"
#include "game/data/sceneconfig/scene_config.h"

// Creates the enemies of an EnemyPlan: the first group, the waves, and enemies that triggers spawn.
namespace game {

WaveRunner::Policy BattleEnemyManagerBase::WavePolicy()
{
    WaveRunner::Policy policy;
    policy.IsFull = [this] { return IsEnemyNumMax(); };
    policy.IsOver = [this] { return m_Battle.IsBattleFinish(); };
    policy.OnWaveBegin = [this](const Wave& wave) {
        engine::TryCall("extras of a wave", [&] { m_Battle.OnWave(wave); }); // errors do not stop the wave
    };
    policy.Create = [this](int monsterId, const std::vector<Vec3>& points) {
        // An error costs one enemy, not the wave: it is caught here and the enemy is reported as
        // missing.
        if (!engine::TryCall("an enemy of a wave", [&] { CreateWaveEnemy(monsterId, points); }))
            m_Battle.CountMissingEnemy(Format("monster {0} cannot be created", monsterId));
    };
    policy.OnWaveEnd = [this](float seconds) { m_Battle.OnWaveSpawned(seconds); };
    policy.OnMissing = [this](const std::string& reason) { m_Battle.CountMissingEnemy(reason); };
    policy.FindPoints = [this](int n) {
        // Without a main role no points are offered, as there is no team to measure the distance
        // from.
        if (!m_Battle.BattleRoleGroup().GetMainRole()) return std::vector<Vec3>();
        return m_SpawnPoints.NearestBeyond(The<BattleManager>().TeamPosition(),
                                           float(GameConfig().BATTLE_AUTO_CREATE_DISTANCE_LONG), n);
    };
    return policy;
}

void BattleEnemyManagerBase::CreateWaveEnemy(int monsterId, const std::vector<Vec3>& points)
{
    auto data = MakeData(monsterId);
    // The runner's index must still be that of the wave being spawned. When GroupOf gives a group,
    // its points replace the ones the runner found; when it gives null, the runner's points are
    // used.
    const SaveMonsterBornInfo* group = GroupOf(m_Plan.Waves[size_t(m_Waves.WaveIndex())]);
    if (!group) return CreateEnemyByAuto(std::move(data), points);
    const std::vector<Vec3>* positions = m_SpawnPoints.Group(group->bornGroupName);
    if (!positions) engine::Fail("场景中找不到物体:{0}", group->bornGroupName);
    data->RallyPointName = group->rallyPointName;
    data->RallyType = group->rallyType;
    CreateEnemyByAuto(std::move(data), *positions);
}

void BattleEnemyManagerBase::StopCreateEnemy()
{
    m_Waves.StopCreateEnemyByFightTime();
    m_Triggers.End();
}

void BattleEnemyManagerBase::CreateFirstGroup()
{
    if (m_Plan.Waves.empty()) return;
    CreateFirstGroup(m_Plan.Waves.front().Normal, m_Plan.NormalLibraries);
    CreateFirstGroup(m_Plan.Waves.front().Elite, m_Plan.EliteLibraries);
}

// Divides the enemies equally among the spawn groups, with one kind of enemy for each group. The first group also
// gets the remainder, which can be of another kind.
void BattleEnemyManagerBase::CreateFirstGroup(int number, const std::vector<IntLists>& libraries)
{
    const SaveMonsterBornInfo* waveGroup = GroupOf(m_Plan.Waves.front());
    const auto groups = waveGroup ? std::vector{*waveGroup} : m_Battle.CommonInfo().bornInfoList;
    const int groupCount = int(groups.size());
    int spawned = 0;
    const auto spawn = [&](const SaveMonsterBornInfo& group, int count) {
        // The monster is drawn once per call, outside the factory below, so that a group gets one
        // kind. If there is no library or the id is 0, nothing spawns and the loop at the end of
        // the method reports the shortfall.
        const int id = libraries.empty() ? 0 : CommonUtility::GetWeightID(libraries.front());
        if (id == 0) return;
        engine::TryCall("the first enemies", [&] {
            spawned += CreateEnemyByGroup(group.bornGroupName, count, [&] {
                auto data = MakeData(id);
                data->BronType = group.bornType;
                data->RallyPointName = group.rallyPointName;
                data->RallyType = group.rallyType;
                return data;
            });
        });
    };
    if (number > 0 && groupCount > 0) {
        // Ten enemies for three groups give 3 each and 1 more for the first group; two enemies for
        // three groups give 1 each to the first two and no remainder.
        const int each = std::max(number / groupCount, 1);
        for (int i = 0; i < std::min(number, groupCount); ++i) spawn(groups[size_t(i)], each);
        if (number > groupCount && number % groupCount > 0) spawn(groups.front(), number % groupCount);
    }
    for (; spawned < number; ++spawned) m_Battle.CountMissingEnemy("first wave: no born group or no library");
}

// Spawns the enemies of a trigger. If m_Plan.Triggers has several entries for this trigger, the last one is used.
void BattleEnemyManagerBase::CreateTriggerEnemy(const BattleEnemyTriggerCreateRequestEventArgs& trigger)
{
    int count = 0;
    float interval = 0;
    for (const Texts& entry : m_Plan.Triggers) {
        if (entry.at(0) != trigger.TriggerPoint) continue;
        count = ToInt(entry.at(1));
        // The entry's third value is the time for the whole group: 5 enemies over 10 seconds come
        // 2 seconds apart. A count of 0 skips the division.
        interval = count > 0 ? ToFloat(entry.at(2)) / float(count) : 0;
    }
    if (count < 1 || trigger.BornInfoList.empty()) return;
    const int time = ++m_TriggerTime, libraries = int(m_Plan.TriggerLibraries.size());
    // Unless triggers are alike, each uses up one library: with four libraries and a
    // stageTriggerNum of 5, triggers 1 to 3 spawn and the fourth is refused. Alike triggers share
    // library 0 and have no limit.
    const bool isOpen =
        m_Plan.AreTriggersAlike ? libraries > 0 : time <= m_Battle.CommonInfo().stageTriggerNum && time < libraries;
    if (!isOpen) return;
    // The whole count is added before the first spawn. Enemies that then fail to spawn are
    // reported below under the same rule, so the two conditions must stay the same.
    if (m_Plan.Rule == EnemyPlan::KillRule::All) m_Battle.CountAddedEnemies(count);
    const IntLists& library = m_Plan.TriggerLibraries[m_Plan.AreTriggersAlike ? 0 : size_t(time - 1)];
    // The spawn groups are copied because the routine goes on after the event has been handled;
    // library refers into m_Plan, whose libraries must not change while the routine runs.
    m_TriggerRuns.push_back(
        m_Triggers.Run([this, count, interval, &library, groups = trigger.BornInfoList]() -> Routine {
            for (int i = 0; i < count && !m_Battle.IsBattleFinish(); ++i) {
                const MonsterBornRelatedInfo& group = The<engine::Random>().OneOf(groups);
                int spawned = 0;
                engine::TryCall("an enemy of a trigger", [&] {
                    const int id = CommonUtility::GetWeightID(library);
                    spawned = CreateEnemyByGroup(group.bornGroupName, 1, [&] {
                        auto data = MakeData(id);
                        data->BeCreateType = EnemyBeCreateType::TRIGGER;
                        data->BronType = group.bornType;
                        data->RallyType = group.rallyType;
                        data->RallyPointName = group.rallyPointName;
                        return data;
                    });
                });
                if (spawned == 0 && m_Plan.Rule == EnemyPlan::KillRule::All)
                    m_Battle.CountMissingEnemy(Format("born group {0} not found", group.bornGroupName));
                co_await Seconds{interval};
            }
        }));
}

}
