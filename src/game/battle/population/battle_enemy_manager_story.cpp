/*
 * Supplies a story battle with enemies in two ways. For waves, GroupOf tells the base class which
 * spawn group of the scene a wave belongs to. For patrols, TryCreateSearchModeEnemy draws a size
 * and starts CreatePatrol as a routine, which moves to the next spawn group each time.
 */
#include "game/battle/population/battle_enemy_manager_story.h"

#include "engine/base/random.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_mode_story.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/core/common_utility.h"
#include "game/data/rows/battles.h"

#include <algorithm>

namespace game {

BattleEnemyManagerStory::BattleEnemyManagerStory(BattleModeStory& battleModeStory)
    : BattleEnemyManagerBase(battleModeStory), m_BattleModeStory(battleModeStory)
{}

const SaveMonsterBornInfo* BattleEnemyManagerStory::GroupOf(const Wave& wave) const
{
    const SaveGuardModeBaseInfo& scene = m_BattleModeStory.GuardScene();
    for (const SaveMonsterRefreshCircleInfo& circle : scene.MonsterRefreshCircleInfoList) {
        // The lookup takes two steps: the wave's BornPoints selects a circle, and the circle names
        // the group. Just the first circle with that id counts; if its group is not in the list,
        // the search ends in the failure below.
        if (circle.RefreshId != wave.BornPoints) continue;
        for (const SaveMonsterBornInfo& group : scene.commonInfo.bornInfoList) {
            if (group.bornGroupName == circle.bornGroupObjectName) return &group;
        }
        break;
    }
    engine::Fail("获取刷新点组名称{0}失败！", wave.BornPoints);
}

bool BattleEnemyManagerStory::IsSearchModeEnemyMax() const
{
    return int(GetAllEnemy().size()) >= m_BattleModeStory.GetCurrentBattleConfig().MonsterNumberLimit;
}

void BattleEnemyManagerStory::TryCreateSearchModeEnemy()
{
    if (IsSearchModeEnemyMax()) return;
    const Ints& number = m_BattleModeStory.GetCurrentBattleConfig().MonsterNumber;
    const int count = The<engine::Random>().Int(number.at(0), number.at(1) + 1);
    m_Spawning.Run([this, count] { return CreatePatrol(count); });
}

Routine BattleEnemyManagerStory::CreatePatrol(int number)
{
    const auto& groups = m_BattleModeStory.SearchScene().PatrolRefreshInfoList;
    // The index moves on before it is used, so with three groups the patrols take 1, 2, 0, 1 and
    // so on. The list must not be empty, as its size is the divisor.
    m_CurSearchModeRefreshIndex = (m_CurSearchModeRefreshIndex + 1) % groups.size();
    const SavePatrolRefreshInfo& group = groups[m_CurSearchModeRefreshIndex];
    const engine::SceneObject* marker = The<engine::World>().Find(group.bornGroupObjectName);
    if (!marker) co_return Log(engine::Level::Error, "场景中找不到出生点组{0}", group.bornGroupObjectName);
    // The limit is tested again for each enemy, because the number alive can change during the
    // waits. With a limit of 10 and 8 alive, a patrol of 4 stops after 2 if none dies meanwhile.
    for (int i = 0; i < number && !IsSearchModeEnemyMax(); ++i) {
        auto data = MakeData(CommonUtility::GetWeightID(m_BattleModeStory.GetCurrentBattleConfig().MonsterType));
        data->PatrolPoint = group.PatrolPointName;
        data->Position = marker->Position();
        CreateSingleEnemy(std::move(data));
        co_await Seconds{0.5f};
    }
}

}
