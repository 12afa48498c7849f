/*
 * Keeps the player's item counts in the save and adds, pays and looks them up. Gains pass through
 * GetTransformItemInfo and AddItemToDB; AddItem and AddItemList then save and fire one event.
 * Payments go through Pay, which checks the whole price before it deducts anything. UseSelectBox
 * combines both sides, a grant and a removal, in one transaction. Entries that fall below 1 are
 * removed, so a missing entry means that the player owns none.
 */
#include "game/meta/items/item_manager.h"

#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/known_rows.h"
#include "game/save/reward_data.h"
#include "game/save/views/pictures.h"

#include <limits>

namespace game {

namespace {

void NotifyItemsAdded() { Fire(DBItemUpdateEvent{{}, DBItemUpdateEvent::Gained, 0, 0}); }

// Limits only the upper end. Callers compute in 64 bits first, because an int would already have
// overflowed.
int ClampToInt(int64_t count) { return int(std::min<int64_t>(count, std::numeric_limits<int>::max())); }

}

ItemManager::ItemManager() : SavedFeature(Constant::DBModule::Item) {}

void ItemManager::OnLoaded()
{
    std::vector<int> toRemove{0}; // 0 is not an item, but a check sum left in a repaired or old save
    for (auto& [id, owned] : m_Saved) {
        FindRowOrLog<DRItem>("item", id);
        owned.id = id;
        if (owned.num < 1) toRemove.push_back(id);
    }
    // Removes the entries after the loop, since removing them inside it would disturb the
    // iteration. Ids without a table row are only logged and stay in the save.
    for (const int id : toRemove) m_Saved.Remove(id);
}

void ItemManager::Subscribe()
{
    game::GetItemNum.SetHandler(m_Scope, [this](int itemId) { return GetItemNum(itemId); });
    The<RedTags>().Check(RedDots::ChoiceBoxOwned, [this] { return HasSelectBox(); });
    The<LobbyEntries>().Add({.Slot = LobbySlot::Right,
                             .Order = 3,
                             .Form = UIFormId::BackpackForm,
                             .Picture = "main_Icon_beibao",
                             .TextKey = "text_main_btn_storehouse",
                             .RedDot = RedDots::Backpack});
    game::Grant.SetHandler(m_Scope, [](std::vector<VOUIItemInfo> rewards, std::string source) {
        return RewardUtility::Grant(std::move(rewards), source);
    });
}

// Turns fragments of a hero who has reached the star limit into star dust: 10 fragments worth 5
// each become 50. The type is checked first, because only fragments have a hero to look up.
VOItemInfo ItemManager::GetTransformItemInfo(const VOItemInfo& item) const
{
    if (item.ItemType != ItemTypeEnum::ROLE_FRAG) return item;
    if (!The<NewRoleManager>().IsRoleStarLimit(GetDRRoleBaseByFragIdNew(item.Id).Id)) return item;
    return {ItemIdEnum::STAR_DUST, ClampToInt(int64_t(item.Num) * item.TransformStarDust)};
}

// Changes the count but neither saves nor fires DBItemUpdateEvent; the caller does both, as
// AddItem and AddItemList show. VIP and player experience go to their own managers and never
// become entries here.
void ItemManager::AddItemToDB(const VOItemInfo& item, const std::string& method)
{
    if (item.Num < 1) return;
    if (item.Id == int(ItemIdEnum::VIP_EXP)) return The<VipManager>().CollectExp(item.Num);
    if (item.Id == int(ItemIdEnum::PLAYER_EXP)) return The<PlayerManager>().AddPlayerExp(item.Num);
    DBItemInfo& owned = m_Saved[item.Id];
    owned.id = item.Id;
    // A sum above the int range stays at the maximum instead of wrapping to a negative count,
    // which OnLoaded would delete.
    owned.num = ClampToInt(int64_t(owned.num) + item.Num);
    Fire(ItemReport{true, item.Id, item.Num, method});
}

void ItemManager::AddItem(int itemId, int addNum, const std::string& method)
{
    if (addNum < 1) return;
    AddItemToDB(GetTransformItemInfo({itemId, addNum}), method);
    // Saves before notifying, so listeners that react to the event find the new count already
    // saved.
    Save();
    NotifyItemsAdded();
    Log(engine::Level::Debug, "添加道具成功！id={0} addNum={1}", itemId, addNum);
}

// Saves and notifies once for the whole list, not once per item. Entries with a count below 1 are
// skipped, but even an empty list fires the event.
void ItemManager::AddItemList(const std::vector<VOItemInfo>& items, const std::string& method)
{
    for (const VOItemInfo& item : items) AddItemToDB(GetTransformItemInfo(item), method);
    Save();
    NotifyItemsAdded();
}

// The failure event is only fired if the item is missing entirely. A count of 0 or less, or too
// few owned items, just returns false.
bool ItemManager::RemoveItem(int itemId, int removeNum, const std::string& reason)
{
    if (removeNum <= 0) return false;
    if (m_Saved.Has(itemId)) return Pay({{ItemReward, itemId, removeNum}}, reason);
    Fire(DBItemUpdateEvent{{DBResponseResultEnum::FAILURE, "背包中找不到对应的道具！"}});
    return false;
}

// Returns the first cost at which an item runs short, or null if all can be paid. With 10 owned
// and costs of 5 and 7 for the same item, the first passes and the second needs 12, so it is
// returned. The pointer leads into the caller's list and is valid only as long as that list.
const Reward* ItemManager::FindMissing(const std::vector<Reward>& costs) const
{
    for (const Reward& cost : costs) {
        int64_t needed = 0; // sum for this item, which can occur twice in the costs
        for (const Reward* reward = costs.data(); reward <= &cost; ++reward)
            needed += reward->Id == cost.Id ? reward->Count : 0;
        if (GetItemNum(cost.Id) < needed) return &cost;
    }
    return nullptr;
}

bool ItemManager::Pay(const std::vector<Reward>& costs, const std::string& reason)
{
    if (FindMissing(costs)) return false;
    std::vector<Reward> paid = costs;
    // Free entries are dropped, because an item that costs 0 may have no saved entry to deduct
    // from. A price that is free as a whole succeeds without a save or an event.
    std::erase_if(paid, [](const Reward& cost) { return cost.Count < 1; });
    if (paid.empty()) return true;
    for (const Reward& cost : paid) {
        // FindMissing has compared the sum per item, so the entry still exists when an item occurs
        // twice: 12 owned with costs of 5 and 7 goes to 7, then to 0, and is removed only then.
        int& owned = m_Saved.Find(cost.Id)->num;
        owned -= cost.Count;
        if (owned < 1) m_Saved.Remove(cost.Id);
        Fire(ItemReport{false, cost.Id, cost.Count, reason});
    }
    Save();
    // A second loop, so that listeners see the counts after the whole price was paid and saved,
    // not a state halfway through.
    for (const Reward& cost : paid) {
        Fire(DBItemUpdateEvent{{}, DBItemUpdateEvent::Used, cost.Id, cost.Count});
        Log(engine::Level::Debug, "消耗道具成功！id={0} removeNum={1}", cost.Id, cost.Count);
    }
    return true;
}

int ItemManager::GetItemNum(int itemId) const
{
    // Looks the entry up with Find, so asking for an item that the player lacks does not create
    // one.
    const DBItemInfo* owned = m_Saved.Find(itemId);
    return owned ? owned->num : 0;
}

bool ItemManager::IsEnoughRoleFrag(int roleId, int checkNum) const
{
    return IsEnoughItem(engine::Rows<DRNewRoleBase>().Get(roleId).RoleFragment, checkNum);
}

std::vector<VOItemInfo> ItemManager::GetAllItemInfo() const
{
    std::vector<VOItemInfo> items;
    for (const auto& [id, owned] : m_Saved) {
        if (FindRowOrLog<DRItem>("item", id)) items.emplace_back(owned);
    }
    return items;
}

std::vector<VOItemInfo> ItemManager::GetBackpackInfo() const
{
    std::vector<VOItemInfo> items = GetAllItemInfo();
    std::erase_if(items, [](const VOItemInfo& item) { return !item.InBackpack; });
    // The stable sort keeps the order of the save for items with the same BackpackSort, so they
    // don't swap places between redraws.
    std::stable_sort(items.begin(), items.end(),
                     [](const auto& a, const auto& b) { return a.BackpackSort < b.BackpackSort; });
    return items;
}

bool ItemManager::HasSelectBox() const
{
    const auto items = GetAllItemInfo();
    return std::any_of(items.begin(), items.end(),
                       [](const auto& item) { return item.ItemType == ItemTypeEnum::SelcetBox; });
}

std::vector<VOItemInfo> ItemManager::GetSelectBoxReward(int boxId) const
{
    const DRItem& row = engine::Rows<DRItem>().Get(boxId);
    return RewardUtility::ParseItemInfo(row, row.Optionalrewards);
}

VOSelectBoxPopupInfo ItemManager::GetSelectBoxInfo(int boxId) const
{
    const VOItemInfo box = GetItemInfo(boxId);
    VOSelectBoxPopupInfo info{boxId, box.Name, Pictures::Frame(box.ItemQuality), box.Icon, box.Num};
    for (const VOItemInfo& item : RewardUtility::FilterFragLib(GetSelectBoxReward(boxId)))
        info.AllReward.push_back({item});
    return info;
}

void ItemManager::UseSelectBox(int boxId, int boxNum, const std::vector<VOItemInfo>& reward)
{
    // A refused request also fires the event, with FAILURE, so the sender gets an answer either
    // way.
    if (boxNum < 1 || !IsEnoughItem(boxId, boxNum))
        return Fire(DBSelectBoxExchangeEvent{{DBResponseResultEnum::FAILURE}});
    const std::string reason = "开启自选宝箱";
    std::vector<VOUIItemInfo> chosen;
    for (const VOItemInfo& item : RewardUtility::GetRewardListExceptDuplicate(reward))
        chosen.push_back(RewardUtility::VOItemInfoToVOUIItemInfo(item));
    CommonGetRewardFormData granted;
    {
        // Grants the rewards and removes the boxes in one transaction. The inner block ends it
        // before the popup and the event, whose handlers therefore run outside it.
        const DBService::Transaction exchange;
        granted = RewardUtility::Grant(std::move(chosen), reason);
        RemoveItem(boxId, boxNum, reason);
    }
    // Must come before the event, which moves the granted rewards away.
    ShowGetReward(granted);
    Fire(DBSelectBoxExchangeEvent{{}, std::move(granted)});
}

}
