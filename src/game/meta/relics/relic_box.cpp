/*
 * Exchanges keys for random relics and raises the level of the relic box, whose levels carry
 * rewards of their own. Opening checks the price, draws the relics, adds the experience, stores
 * everything together with the payment and then reports the result through an event. Levels that
 * are reached this way become due for a reward, which is collected in a separate step that marks
 * them as received. Both paths change the saved box data first and fire their success events after
 * the transaction has ended.
 */
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/relics.h"
#include "game/lobby/go_to.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/relics/card_utility.h"
#include "game/meta/relics/relic_manager.h"
#include "game/sdk/reports.h"

#include <algorithm>

// The part of RelicManager that opens relic boxes.
namespace game {

namespace {

// Ties a key to what it opens, so OpenRelicBox needs no case for a particular box.
struct Box {
    // Item id of the box's key, id of its card group, and experience that the box level gains for each key used.
    int Key, Group, Experience;
    // Report text; {0} is replaced by the number of keys used.
    const char* Report;
};
constexpr Box Boxes[] = {{CopperKeyId, RelicManager::CopperGroup, 1, "普通宝箱开启{0}次"},
                         {SilverKeyId, RelicManager::SilverGroup, 5, "高级宝箱开启{0}次"},
                         {GoldKeyId, RelicManager::GoldGroup, 12, "稀有宝箱开启{0}次"}};

bool IsForSale(int itemId)
{
    const auto goods = GetAllDRRechargeLib();
    // The shop must be unlocked and at least one goods row must contain the item. An entry holds
    // the item id at index 1, so entries with fewer than two numbers are skipped.
    return IsUnlocked(Function::Shop) && std::any_of(goods.begin(), goods.end(), [itemId](const DRRechargeLib* row) {
               const auto isIt = [itemId](const Ints& item) { return item.size() > 1 && item[1] == itemId; };
               return std::any_of(row->RechargeItem.begin(), row->RechargeItem.end(), isIt);
           });
}

// Returns the box levels whose reward is ready to collect.
std::vector<const DRRelicBoxLevelLib*> LevelsWithReward(const DBRelicBoxInfo& box)
{
    std::vector<const DRRelicBoxLevelLib*> due;
    for (const DRRelicBoxLevelLib* row : GetAllRelicBoxLevelLib()) {
        if (VORelicBoxLevelRewardInfo(row->Id, row->RelicChestlevel, box).RewardStatus ==
            VORelicBoxLevelRewardInfo::Ready)
            due.push_back(row);
    }
    return due;
}

}

void RelicManager::OpenRelicBox(int keyId, int number)
{
    const auto known =
        std::find_if(std::begin(Boxes), std::end(Boxes), [&](const Box& one) { return one.Key == keyId; });
    // A key that is not in the table is handled with the group and experience of the last box, but
    // the price below still names the key that was passed in.
    const Box& box = known == std::end(Boxes) ? Boxes[2] : *known;
    const Reward price{ItemReward, keyId, number};
    auto& items = The<ItemManager>();
    // The number is checked first, so a count of zero or less ends as a failure and cannot open a
    // box for nothing.
    if (number < 1 || items.FindMissing({price})) {
        if (IsForSale(keyId)) GoTo(Jump::KeyShop, {UIFormId::RelicGetPopupForm});
        // Shown last, because closing a page removes the tip.
        CommonUtility::FlyUIText(engine::Text("text_relics_insufficient"));
        return Fire(DBRelicBoxOpenEvent{{DBResponseResultEnum::FAILURE}, {}});
    }

    std::vector<AddRelicData> relics;
    VORelicGetPopupInfo shown{.KeyId = keyId};
    // Builds two lists from the same draw: one to add to the save and one to show in the popup. An
    // empty save list is not possible here, since at least one key is used.
    for (const auto& card : CardUtility::ExtractCardData(box.Group, number)) {
        relics.push_back({card.ItemId, card.ItemNumber});
        shown.RelicList.emplace_back(card.ItemId);
    }
    // Changes the box data in memory, so it has to come before the Save below. Ten gold keys give
    // 10 * 12 = 120 experience.
    CalculateBoxLevel(number * box.Experience);
    {
        // Relics, box level and payment belong together. The inner scope ends the transaction
        // before the events go out.
        const DBService::Transaction opening;
        AddRelic(relics);
        Save();
        items.Pay({price}, Format("开启遗物宝箱：{0}数量：{1}", keyId, number));
    }
    Fire(ClickReport{0, Format(box.Report, number), 1});
    Fire(DBRelicBoxOpenEvent{{}, std::move(shown)});
}

// Experience beyond the highest level is discarded.
void RelicManager::CalculateBoxLevel(int experience)
{
    DBRelicBoxInfo& box = m_Saved.RelicInfo;
    while (const DRRelicBoxLevelLib* next = GetRelicBoxLevelLibByLevel(box.BoxLevel + 1)) {
        // Moves the stored experience into the running sum and clears it, so it is counted once.
        // With 8 stored, 12 gained and 15 needed, the sum is 20: the level rises and 5 carries
        // over to the next round.
        experience += std::exchange(box.CurrentExp, 0);
        if (experience < next->BoxExp) {
            box.CurrentExp = experience;
            return;
        }
        experience -= next->BoxExp;
        ++box.BoxLevel;
    }
}

std::vector<VORelicBoxLevelRewardInfo> RelicManager::GetBoxLevelList() const
{
    std::vector<VORelicBoxLevelRewardInfo> levels;
    for (const DRRelicBoxLevelLib* row : GetAllRelicBoxLevelLib())
        levels.emplace_back(row->Id, row->RelicChestlevel, m_Saved.RelicInfo);
    return levels;
}

std::vector<VOUIItemInfo> RelicManager::GetBoxLevelReward(int boxId) const
{
    const DRRelicBoxLevelLib& row = GetRelicBoxLevelLibById(boxId);
    return RewardUtility::ParseRewardCells(row, row.RelicLevelreward);
}

// Uses the same list as ReceiveBoxLevelReward, so a hint based on this agrees with what can be
// collected.
bool RelicManager::HasBoxLevelReward() const { return !LevelsWithReward(m_Saved.RelicInfo).empty(); }

void RelicManager::ReceiveBoxLevelReward()
{
    // The due levels are fixed before anything is marked, because marking changes the data that
    // the status is worked out from.
    const auto due = LevelsWithReward(m_Saved.RelicInfo);
    std::vector<VOUIItemInfo> rewards;
    for (const DRRelicBoxLevelLib* row : due) {
        for (VOUIItemInfo& reward : GetBoxLevelReward(row->Id)) rewards.push_back(std::move(reward));
    }
    if (due.empty()) return;
    CommonGetRewardFormData data;
    {
        const DBService::Transaction reward;
        if (!rewards.empty()) data = RewardUtility::Grant(std::move(rewards), "遗物宝箱等级奖励");
        // Marks the level even when its reward list is empty, so that it does not stay due.
        for (const DRRelicBoxLevelLib* row : due) m_Saved.RelicInfo.BoxLevleReward.push_back(row->RelicChestlevel);
        Save();
    }
    if (data.OriginUIItemInfos.empty()) return;
    Fire(ClickReport{0, "领取等级宝箱奖励", 1});
    // The popup gets the data before the next line moves it into the event.
    ShowGetReward(data);
    Fire(DBRelicBoxLevelRewardReceiveEvent{std::move(data)});
}

bool RelicManager::HasRelicBoxKey() const
{
    return std::any_of(std::begin(Boxes), std::end(Boxes),
                       [](const Box& box) { return The<ItemManager>().GetItemNum(box.Key) > 0; });
}

}
