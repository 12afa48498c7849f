/*
 * Turns reward descriptions into granted rewards and draws random ones by weight. ReceiveReward
 * reads a table cell, adds the doubled items and the VIP bonus, and passes the list to Grant.
 * Grant unpacks boxes through GetRandomReward, then unlocks or converts each entry and adds the
 * items in one call. The fragment filters limit a draw before the weights are applied, so a
 * removed entry leaves its chance to the others.
 */
#include "game/meta/items/reward_utility.h"

#include "engine/app/tables.h"
#include "game/core/common_utility.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/exact_share.h"
#include "game/core/queries.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/role_view.h"

namespace game::RewardUtility {

// ---- Granting rewards

namespace {

// Opens boxes, also boxes inside boxes, and splits several heroes into single entries.
void Unpack(VOUIItemInfo cell, std::vector<VOUIItemInfo>& all, int depth = 0)
{
    const bool isBox = cell.Type == UIItemTypeEnum::RewardBox;
    if (!isBox && cell.Type != UIItemTypeEnum::Role) return all.push_back(std::move(cell));
    if (isBox && cell.RandomBoxId == 0)
        engine::Fail("道具:{0}类型为随机宝箱，但是配置表中没有配置对应的随机宝箱ID!", cell.ID);
    // The limit turns endless nesting into an error. Depth 0 to 8 is accepted, so a ninth box
    // inside the outer one fails.
    if (depth > 8) engine::Fail("box {0} contains itself", cell.ID);
    // The count must be read before the number is set to 1. A hero with number 3 becomes three
    // entries of one; a box with number 3 is drawn three times, so its contents can differ.
    const int count = cell.Number;
    cell.SetNumber(1);
    for (int i = 0; i < count; ++i) {
        if (isBox)
            Unpack(GetRandomReward(cell.PropSituation == PropSituation::Added, cell.RandomBoxId), all, depth + 1);
        else
            all.push_back(cell);
    }
}

VOUIItemInfo UnlockOrConvert(VOUIItemInfo cell, const std::string& reason)
{
    if (cell.Type == UIItemTypeEnum::Role) {
        // The unlock takes effect at once. If a grant contains the same new hero twice, the first
        // entry unlocks the hero and the second finds it owned and becomes fragments.
        if (!The<NewRoleManager>().IsRoleUnLock(cell.ID)) {
            The<NewRoleManager>().RewardRoleUnlock(cell.ID, reason);
            return cell;
        }
        return VOItemInfoToVOUIItemInfo(FragmentsFor(cell.ID));
    }
    return VOItemInfoToVOUIItemInfo(The<ItemManager>().GetTransformItemInfo(VOItemInfo(cell)));
}

}

VOItemInfo FragmentsFor(int roleId)
{
    const auto& row = engine::Rows<DRNewRoleBase>().Get(roleId);
    return The<ItemManager>().GetTransformItemInfo({row.RoleFragment, row.RoleTransformPiece});
}

// Only reads the unlock state and changes nothing. Two copies of a hero who is not owned therefore
// both stay heroes here, while Grant would turn the second into fragments.
std::vector<VOUIItemInfo> ReplaceOwnedHeroes(std::vector<VOUIItemInfo> cells)
{
    for (VOUIItemInfo& cell : cells) {
        if (cell.Type == UIItemTypeEnum::Role && The<NewRoleManager>().IsRoleUnLock(cell.ID))
            cell = VOItemInfoToVOUIItemInfo(FragmentsFor(cell.ID));
    }
    return cells;
}

CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason)
{
    // Must live until the function returns, because unlocking and adding items happen at different
    // points below.
    const DBService::Transaction granting; // saves heroes, items and levels together
    CommonGetRewardFormData data;
    data.RewardSource = reason;
    for (VOUIItemInfo& cell : offered) Unpack(std::move(cell), data.OriginUIItemInfos);
    // Filled in the same loop and order as the original entries are read, one for one, so that
    // equal indexes belong together.
    data.NewUIItemInfos.emplace();
    std::vector<VOItemInfo> items;
    for (const VOUIItemInfo& cell : data.OriginUIItemInfos) {
        data.NewUIItemInfos->push_back(UnlockOrConvert(cell, reason));
        const VOUIItemInfo& got = data.NewUIItemInfos->back();
        // Heroes are already unlocked by UnlockOrConvert, and chips are not passed to the item
        // manager either. What is left is collected and added in one call.
        if (got.Type != UIItemTypeEnum::Role && got.Type != UIItemTypeEnum::Chip) items.emplace_back(got);
    }
    if (!items.empty()) The<ItemManager>().AddItemList(items, reason);
    return data;
}

CommonGetRewardFormData ReceiveReward(const DataRow& row, const IntLists& cell, const std::string& reason,
                                      VipPrevilegeEnum privilege, bool isDouble)
{
    const std::vector<VORewardInfo> plain = ParseRewardInfo(row, cell);
    std::vector<VORewardInfo> rewards;
    // Collects only the extra copies; the plain list follows in full. With isDouble, a cell with
    // an item and a hero gives the marked item, the item and the hero.
    for (const VORewardInfo& reward : plain) {
        if (!isDouble || reward.RewardType != ItemReward) continue;
        rewards.push_back(reward);
        rewards.back().IsDouble = rewards.back().ItemInfo.IsDouble = true;
    }
    rewards.insert(rewards.end(), plain.begin(), plain.end());
    // Comes after the doubling, so the bonus is worked out from a list that already contains the
    // extra items.
    if (privilege != VipPrevilegeEnum()) The<VipManager>().VipBonus_Reward(rewards, privilege);
    return Grant(VORewardInfoListToVOUIItemInfoList(rewards), reason);
}

// ---- Drawing rewards

static DrawnEntry DrawFromLibrary(int library, const Library& entries, float recruitFactor)
{
    const LibraryEntry& entry = CommonUtility::GetRandomByWeight(entries);
    if (library >= LibraryRow::FirstHeroes) return {library, entry.Id}; // heroes have no amount
    int count = CommonUtility::GetMathRandomLR(entry.Min, entry.Max);
    // A factor of 1 leaves the drawn amount as it is. Other factors take their share of it, so 2
    // asks for double the amount.
    if (recruitFactor != 1) count = ShareOf(recruitFactor, count);
    return {library, entry.Id, count};
}

DrawnEntry DrawEntry(const LibraryRow& row, float recruitFactor, Filter filter)
{
    // The order must match the columns of LibWeight, because the drawn index selects the library
    // here and is kept in DrawnEntry. ToUIItemInfo later uses that index to tell heroes from
    // items.
    static constexpr std::array libraries{
        &LibraryRow::NormalLib,    &LibraryRow::ExpItemLib, &LibraryRow::StarItemLib, &LibraryRow::RoleCardLib,
        &LibraryRow::EquipCardLib, &LibraryRow::Role1Lib,   &LibraryRow::Role2Lib2,   &LibraryRow::Role3Lib};
    const int library = CommonUtility::GetRandomIndexByWeight(row.LibWeight);
    const Library entries = ReadLibrary(row, row.*libraries.at(size_t(library)));
    return DrawFromLibrary(library, filter(library, entries), library == 0 ? recruitFactor : 1);
}

VOUIItemInfo ToUIItemInfo(const DrawnEntry& drawn)
{
    return drawn.Library >= LibraryRow::FirstHeroes ? VORoleInfoToVOUIItemInfo(VONewRoleInfo(drawn.Id))
                                                    : VOItemInfoToVOUIItemInfo(VOItemInfo(drawn.Id, drawn.Count));
}

VOUIItemInfo PropWeightReward(const Library& library, float recruitFactor)
{
    // Index 0 makes the entries count as NormalLib, so ids are read as items and the recruit
    // factor applies.
    return ToUIItemInfo(DrawFromLibrary(0, library, recruitFactor));
}

VOUIItemInfo GetRandomReward(bool isDouble, int boxId)
{
    VOUIItemInfo reward = DrawReward(GetDRAdsReward(boxId));
    // Only marks the reward as an added one; the amount is not changed. Unpack reads this mark on
    // a box to pass it on to the contents.
    if (isDouble) reward.PropSituation = PropSituation::Added;
    return reward;
}

namespace {

// True if the player does not own the hero of a fragment in SPECIAL_ROLE_FRAG_LIST. For weapons: IsOfMissingWeapon.
bool IsOfMissingRole(int fragment)
{
    // The list is tested first, so the hero is looked up only for fragments of special heroes.
    // Other fragments never count as missing.
    return Contains(GameConfig().SPECIAL_ROLE_FRAG_LIST, fragment) &&
           !IsRoleUnLock(GetDRRoleBaseByFragIdNew(fragment).Id);
}
bool IsOfMissingWeapon(int fragment)
{
    if (!Contains(GameConfig().SPECIAL_WEAPON_FRAG_LIST, fragment)) return false;
    const DRNewRoleBase* hero = GetDRRoleBaseByWeaponIdNew(fragment);
    // A special weapon for which no hero is found counts as missing too.
    return !hero || !IsRoleUnLock(hero->Id);
}

Library Without(const Library& library, bool (*isMissing)(int))
{
    Library remaining = library;
    std::erase_if(remaining, [&](const LibraryEntry& entry) { return isMissing(entry.Id); });
    // A weighted draw needs at least one entry, so a library that would become empty is used
    // unfiltered.
    return remaining.empty() ? library : remaining;
}

}

Library FilterFragments(int library, const Library& entries)
{
    return library == LibraryRow::HeroFragments     ? FilterRoleFragLib(entries)
           : library == LibraryRow::WeaponFragments ? FilterWeaponFragLib(entries)
                                                    : entries;
}

Library FilterRoleFragLib(const Library& library) { return Without(library, IsOfMissingRole); }
Library FilterWeaponFragLib(const Library& library) { return Without(library, IsOfMissingWeapon); }

std::vector<VOItemInfo> FilterFragLib(std::vector<VOItemInfo> items)
{
    // Unlike the library filters, there is no fallback to the full list, so callers must handle an
    // empty result.
    std::erase_if(items, [](const VOItemInfo& item) {
        return (item.ItemType == ItemTypeEnum::ROLE_FRAG && IsOfMissingRole(item.Id)) ||
               (item.ItemType == ItemTypeEnum::WEAPON_FRAG && IsOfMissingWeapon(item.Id));
    });
    return items;
}

}
