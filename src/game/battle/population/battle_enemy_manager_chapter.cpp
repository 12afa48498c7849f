#include "game/battle/population/battle_enemy_manager_chapter.h"

#include "engine/base/random.h"
#include "game/battle/control/battle_mode_chapter.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/core/common_utility.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/battles.h"
#include "game/data/sceneconfig/scene_config.h"

namespace game {

void BattleEnemyManagerChapter::Init()
{
    BattleEnemyManagerBase::Init();
    InitConfigBornPoint(m_BattleModeChapter.CommonInfo().bornInfoList);

    const DRBattleBase& row = m_BattleModeChapter.BattleConfig();
    WaveRunner::Policy policy;
    policy.IsFull = [this] { return IsEnemyNumMax(); };
    policy.IsOver = [this] { return m_BattleModeChapter.IsBattleFinish(); };
    policy.Announce = [this](const Wave& wave) { // air drops and recruits come with their managers
        if (wave.BornPoints > 0) m_BattleModeChapter.UI().CorpesWaveAnimation();
    };
    policy.Create = [this](int monsterId, const auto& points) { CreateByIdAndPoints(monsterId, points); };
    policy.Missing = [this](const std::string& why) { m_BattleModeChapter.CountMissing(why); };
    policy.Points = [this](int n) {
        if (!m_BattleModeChapter.BattleRoleGroup().GetMainRole()) return std::vector<Vec3>();
        return m_Places.NearestBeyond(LeaderPosition(), float(GameConfig().BATTLE_AUTO_CREATE_DISTANCE_LONG), n);
    };
    m_Waves.emplace(ReadWaves(row, row.NaturalRefresh), row.NaturalRefreshLibNormal, row.NaturalRefreshLibElite,
                    std::move(policy));

    m_Scope.On<BattleEnemyTriggerCreateRequestEventArgs>([this](const auto& event) { CreateTriggerEnemy(event); });
    m_Scope.On<BattleEnemyTargetNumUpdateRequestEventArgs>(
        [this](const auto& event) { m_BattleModeChapter.CountMore(event.ChangeNumber); });
}

int BattleEnemyManagerChapter::TargetEnemyNumber() const { return m_BattleModeChapter.Verdict().Left(); }

bool BattleEnemyManagerChapter::IsEnemyNumMax() const
{
    return GetActivatedEnemyNumber() >= GameConfig().BATTLE_ENEMY_MAX_LIMIT;
}

void BattleEnemyManagerChapter::StopCreateEnemy()
{
    m_Waves->StopCreateEnemyByFightTime();
    m_Triggers.End();
}

// ---- The count

bool BattleEnemyManagerChapter::RemoveEnemy(int entityId)
{
    const bool wasThere = BattleEnemyManagerBase::RemoveEnemy(entityId);
    if (wasThere) m_BattleModeChapter.CountKill();
    return wasThere;
}

void BattleEnemyManagerChapter::OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead)
{
    if (dead.EntityId == m_BossEntityId) m_BattleModeChapter.BossFell();
    BattleEnemyManagerBase::OnEnemyDead(dead);
    m_BattleModeChapter.Rewards().OnBattleRewardDropRequest(dead.MonsterId, dead.Position, dead.Type);
}

void BattleEnemyManagerChapter::OnTakenIn(Enemy& enemy)
{
    if (enemy.GetEnemyData().EnemyType != EnemyType::BOSS) return;
    Boss = &enemy;
    m_BossEntityId = enemy.Id();
}

void BattleEnemyManagerChapter::OnMissing(const EnemyData& enemyData, const std::string& why)
{
    if (enemyData.EnemyType == EnemyType::BOSS)
        m_BattleModeChapter.LeadBack(why);
    else if (enemyData.EnemyType != EnemyType::OTHER)
        m_BattleModeChapter.CountMissing(Format("monster {0}: {1}", enemyData.TypeId, why));
}

// ---- Who comes when

void BattleEnemyManagerChapter::CreateByIdAndPoints(int monsterId, const std::vector<Vec3>& points)
{
    const bool isMade = engine::Guard("an enemy of a wave", [&] { CreateEnemyByAuto(MakeData(monsterId), points); });
    if (!isMade) m_BattleModeChapter.CountMissing(Format("monster {0} cannot be made", monsterId));
}

void BattleEnemyManagerChapter::CreateFirstGroup()
{
    const DRBattleBase& row = m_BattleModeChapter.BattleConfig();
    const std::vector<Wave> waves = ReadWaves(row, row.NaturalRefresh);
    if (waves.empty()) return;
    CreateFirstGroup(waves.front().Normal, row.NaturalRefreshLibNormal);
    CreateFirstGroup(waves.front().Elite, row.NaturalRefreshLibElite);
}

// One kind for each group; what does not divide comes at the first.
void BattleEnemyManagerChapter::CreateFirstGroup(int number, const std::vector<IntLists>& libraries)
{
    const auto& groups = m_BattleModeChapter.CommonInfo().bornInfoList;
    const int groupCount = int(groups.size());
    int made = 0;
    const auto come = [&](const SaveMonsterBornInfo& group, int count) {
        const int id = libraries.empty() ? 0 : CommonUtility::GetWeightID(libraries.front());
        if (id == 0) return;
        engine::Guard("the first enemies", [&] {
            made += CreateEnemyByGroup(group.bornGroupName, count, [&] {
                auto data = MakeData(id);
                data->BronType = group.bornType;
                data->RallyPointName = group.rallyPointName;
                data->RallyType = group.rallyType;
                return data;
            });
        });
    };
    if (number > 0 && groupCount > 0) {
        const int each = std::max(number / groupCount, 1);
        for (int i = 0; i < std::min(number, groupCount); ++i) come(groups[size_t(i)], each);
        if (number > groupCount && number % groupCount > 0) come(groups.front(), number % groupCount);
    }
    for (; made < number; ++made) m_BattleModeChapter.CountMissing("of the first group: no born group or library");
}

// When several rows name a trigger, the last one counts.
void BattleEnemyManagerChapter::CreateTriggerEnemy(const BattleEnemyTriggerCreateRequestEventArgs& trigger)
{
    const DRBattleBase& row = m_BattleModeChapter.BattleConfig();
    int count = 0;
    float interval = 0;
    for (const Texts& one : row.TriggerRefresh) {
        if (one.at(0) != trigger.TriggerPoint) continue;
        count = ToInt(one.at(1));
        interval = count > 0 ? ToFloat(one.at(2)) / float(count) : 0;
    }
    if (count < 1 || trigger.BornInfoList.empty()) return;
    const int time = ++m_TriggerTime;
    if (time > m_BattleModeChapter.CommonInfo().stageTriggerNum || time >= int(row.TriggerRefreshLib.size())) return;
    m_BattleModeChapter.CountMore(count);
    m_Triggers.Run([this, count, interval, time, &row, groups = trigger.BornInfoList]() -> Routine {
        for (int i = 0; i < count && !m_BattleModeChapter.IsBattleFinish(); ++i) {
            const MonsterBornRelatedInfo& group = The<engine::Random>().OneOf(groups);
            int made = 0;
            engine::Guard("an enemy of a trigger", [&] {
                const int id = CommonUtility::GetWeightID(row.TriggerRefreshLib[size_t(time - 1)]);
                made = CreateEnemyByGroup(group.bornGroupName, 1, [&] {
                    auto data = MakeData(id);
                    data->BeCreateType = EnemyBeCreateType::TRIGGER;
                    data->BronType = group.bornType;
                    data->RallyType = group.rallyType;
                    data->RallyPointName = group.rallyPointName;
                    return data;
                });
            });
            if (made == 0) m_BattleModeChapter.CountMissing(Format("no born group {0}", group.bornGroupName));
            co_await Seconds{interval};
        }
    });
}

void BattleEnemyManagerChapter::CreateBossEnemy()
{
    const int id = m_BattleModeChapter.BattleConfig().NaturalRefreshLibBoss;
    const Texts& groups = m_BattleModeChapter.CommonInfo().bossWarInfo.bossBornPosNameList;
    CreateEnemyByGroup(groups.at(0), 1, [id] {
        auto data = engine::MakePooled<EnemyData>(id);
        data->Name = "Boss";
        data->EnemyType = EnemyType::BOSS;
        data->Height = 2;
        if (id == 4010) data->Scale = {2, 2, 2};
        return data;
    });
}

}
