/*
 * Rolls what a monster drops, records it and shows it. OnBattleRewardDropRequest rolls once and
 * uses the same items for the record and the display, so the two agree. AddBattleRewardList merges
 * them into m_BattleRewardItemList, from which GetBattleRewardList builds its result.
 */
#include "game/battle/population/battle_reward_manager.h"

#include "engine/base/random.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/population/battle_reward_entity.h"
#include "game/battle/population/battle_special_reward.h"
#include "game/core/common_utility.h"
#include "game/core/enums/fighting.h"
#include "game/core/enums/items.h"
#include "game/core/exact_share.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

void BattleRewardManager::OnBattleRewardDropRequest(int monsterId, Vec3 position, int type)
{
    const auto items = MonsterDropReward(monsterId);
    AddBattleRewardList(items);
    if (type == DeathType::LeavesItems) CreateRewardEntity(items, position);
    if (type == DeathType::LeavesChest) BattleSpecailRewardEntity::Show(position);
}

void BattleRewardManager::AddBattleRewardList(std::span<const Reward> itemInfoList)
{
    auto& list = m_BattleRewardItemList;
    for (const Reward& item : itemInfoList) {
        // Rewards with the same id share one entry: 3 and then 2 of an item leave one entry with
        // 5. Nothing but the id is compared.
        const auto same =
            std::find_if(list.begin(), list.end(), [&](const Reward& reward) { return reward.Id == item.Id; });
        if (same != list.end())
            same->Count += item.Count;
        else
            list.push_back(item);
    }
}

engine::PooledVector<Reward> BattleRewardManager::MonsterDropReward(int monsterId)
{
    engine::PooledVector<Reward> items;
    for (const Ints& drop : GetDRMonsterBase(monsterId).DropReward) {
        // A drop holds a library id and a chance in percent. Each is rolled on its own, so a
        // monster can leave several items or none.
        if (The<engine::Random>().Percent(float(drop.at(1)))) items.push_back(GetItemFromDropLib(drop.at(0)));
    }
    return items;
}

Reward BattleRewardManager::GetItemFromDropLib(int dropLibId)
{
    const DRDropLib& row = GetDRDropLib(dropLibId);
    const LibraryEntry drawn = CommonUtility::GetRandomByWeight(ReadDrops(row, row.Reward));
    return {ItemReward, drawn.Id, CommonUtility::GetMathRandomLR(drawn.Min, drawn.Max)};
}

std::vector<VOItemInfo> BattleRewardManager::GetBattleRewardList() const
{
    std::vector<VOItemInfo> items;
    for (const Reward& drop : m_BattleRewardItemList) {
        VOItemInfo& item = items.emplace_back(drop.Id, drop.Count);
        // The share changes just the returned copy; the stored counts stay as they dropped, so a
        // second call does not apply it twice.
        if (item.Id == int(ItemIdEnum::Bill))
            item.Num = ShareOf(EnemyData::GetCurrentDifficulty().MoneyDropAdd, item.Num);
    }
    return items;
}

}
