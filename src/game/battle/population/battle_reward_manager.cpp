#include "game/battle/population/battle_reward_manager.h"

#include "engine/base/random.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/population/battle_reward_entity.h"
#include "game/core/common_utility.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/shapes.h"
#include "game/data/tables.h"
#include "game/meta/items/reward_utility.h"

namespace game {

void BattleRewardManager::OnBattleRewardDropRequest(int monsterId, Vec3 position, int type)
{
    const std::vector<VOItemInfo> items = MonsterDropReward(monsterId);
    AddBattleRewardList(items);
    if (type == 0) CreateRewardEntity(items, position);
}

void BattleRewardManager::AddBattleRewardList(const std::vector<VOItemInfo>& itemInfoList)
{
    m_BattleRewardItemList.insert(m_BattleRewardItemList.end(), itemInfoList.begin(), itemInfoList.end());
}

std::vector<VOItemInfo> BattleRewardManager::MonsterDropReward(int monsterId)
{
    std::vector<VOItemInfo> items;
    for (const Ints& drop : GetDRMonsterBase(monsterId).DropReward) {
        if (The<engine::Random>().Percent(float(drop.at(1)))) items.push_back(GetItemFromDropLib(drop.at(0)));
    }
    return items;
}

VOItemInfo BattleRewardManager::GetItemFromDropLib(int dropLibId)
{
    const DRDropLib& row = GetDRDropLib(dropLibId);
    const Weighted drawn = CommonUtility::GetRandomByWeight(ReadDrops(row, row.Reward));
    return {drawn.Id, CommonUtility::GetMathRandomLR(drawn.Min, drawn.Max)};
}

std::vector<VOItemInfo> BattleRewardManager::GetBattleRewardList() const
{
    std::vector<VOItemInfo> merged = RewardUtility::GetRewardListExceptDuplicate(m_BattleRewardItemList);
    for (VOItemInfo& item : merged) {
        if (item.Id == int(ItemIdEnum::Bill))
            item.Num = int(float(item.Num) * EnemyData::GetCurrentDifficulty().MoneyDropAdd);
    }
    return merged;
}

}
