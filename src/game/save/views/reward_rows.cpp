/*
 * Converts rewards in stages: table cells become VORewardInfo or VOItemInfo, these become the flat
 * VOUIItemInfo cells of a list, and duplicates are merged on request. ParseRewardCells chains the
 * first two stages. Items and heroes go through separate converters, chosen by the kind of reward.
 * The functions keep no state of their own, but a hero's cell depends on whether the player owns
 * the hero at that moment.
 */
#include "game/save/views/reward_rows.h"

#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/queries.h"
#include "game/save/views/role_view.h"

namespace game::RewardUtility {

// A hero reward ignores Count and stands for one hero at the lowest level and star of its table
// row.
VORewardInfo ParseRewardSingle(const Reward& reward)
{
    return reward.Kind == RoleReward ? VORewardInfo(VONewRoleInfo(reward.Id))
                                     : VORewardInfo(VOItemInfo(reward.Id, reward.Count));
}

std::vector<VORewardInfo> ParseRewardInfo(const DataRow& row, const IntLists& cell)
{
    std::vector<VORewardInfo> rewards;
    for (const Ints& one : cell) {
        // Each entry is read as a cell of its own, so a failure loses that entry alone. Reading
        // the whole cell at once would lose the good entries too.
        engine::TryCall("rewards", [&] { rewards.push_back(ParseRewardSingle(ReadRewards(row, {one}).front())); });
    }
    return rewards;
}

std::vector<VOItemInfo> ParseItemInfo(const DataRow& row, const IntLists& cell)
{
    std::vector<VOItemInfo> items;
    // Failures are not caught here, unlike in ParseRewardInfo: leaving out a bad cost would make
    // the price look lower.
    for (const Reward& cost : ReadCosts(row, cell)) items.emplace_back(cost.Id, cost.Count);
    return items;
}

VOUIItemInfo VOItemInfoToVOUIItemInfo(const VOItemInfo& item)
{
    const auto type = [&] {
        switch (item.ItemType) {
        case ItemTypeEnum::ROLE_FRAG: return UIItemTypeEnum::RoleDebris;
        case ItemTypeEnum::CHIP_DEBRIS: return UIItemTypeEnum::ChipDebris;
        case ItemTypeEnum::CHIP: return UIItemTypeEnum::Chip;
        case ItemTypeEnum::WEAPON_FRAG: return UIItemTypeEnum::WeaponDebris;
        case ItemTypeEnum::RewardBox: return UIItemTypeEnum::RewardBox;
        case ItemTypeEnum::SelcetBox: return UIItemTypeEnum::SelectBox;
        default: return UIItemTypeEnum::OtherItem;
        }
    };
    VOUIItemInfo cell;
    cell.ID = item.Id;
    cell.Icon = item.Icon;
    cell.Type = type();
    cell.StoreHouseSort = item.StoreHouseSort;
    cell.ItemName = item.Name;
    cell.ItemDes = item.Desc;
    cell.SetNumber(item.Num);
    cell.Quality = item.ItemQuality;
    // The cell has no field for IsDouble, so this sign is all that remains of it.
    cell.PropSituation = item.IsDouble ? PropSituation::Added : PropSituation::Plain;
    cell.RandomBoxId = item.RandomBoxId;
    cell.IsVip = item.IsVip;
    return cell;
}

VOUIItemInfo VORoleInfoToVOUIItemInfo(const VONewRoleInfo& role)
{
    VOUIItemInfo cell;
    cell.ID = role.RoleId;
    cell.Icon = role.RoleIcon;
    cell.Type = UIItemTypeEnum::Role;
    cell.ItemName = role.RoleName;
    cell.ItemDes = "暂无角色描述！TODO";
    cell.SetNumber(1);
    cell.Quality = role.RoleStar + 2;
    // Evaluated during conversion, so the cell must be made before the hero is given to the
    // player, or IsNew will be false.
    cell.IsNew = !IsRoleUnLock(role.RoleId);
    return cell;
}

VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward)
{
    if (reward.RewardType == ItemReward) return VOItemInfoToVOUIItemInfo(reward.ItemInfo);
    // RoleInfo is null in a default reward and in a hero reward made by CopySelf; the result is
    // then a blank cell.
    return reward.RoleInfo ? VORoleInfoToVOUIItemInfo(*reward.RoleInfo) : VOUIItemInfo();
}

std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards)
{
    std::vector<VOUIItemInfo> cells;
    for (const VORewardInfo& reward : rewards) cells.push_back(VORewardInfoToVOUIItemInfo(reward));
    return cells;
}

std::vector<VOUIItemInfo> ParseRewardCells(const DataRow& row, const IntLists& cell)
{
    return VORewardInfoListToVOUIItemInfoList(ParseRewardInfo(row, cell));
}

// Entries keep the order in which their ids first appear: 10 of item 5, 1 of item 7 and 20 of item
// 5 become 30 of item 5 and 1 of item 7. The first entry keeps its other fields; later ones add
// only Num.
std::vector<VOItemInfo> GetRewardListExceptDuplicate(std::vector<VOItemInfo> items)
{
    std::vector<VOItemInfo> merged, vip;
    for (VOItemInfo& item : items) {
        const auto first =
            std::find_if(merged.begin(), merged.end(), [&](const auto& one) { return one.Id == item.Id; });
        if (item.IsVip)
            vip.push_back(std::move(item));
        else if (first != merged.end())
            first->Num += item.Num;
        else
            merged.push_back(std::move(item));
    }
    merged.insert(merged.end(), vip.begin(), vip.end());
    return merged;
}

std::vector<VOUIItemInfo> GetRewardListExceptDuplicate(const std::vector<VOUIItemInfo>& cells)
{
    std::vector<VOUIItemInfo> merged, vip;
    for (const VOUIItemInfo& cell : cells) {
        // ID may be an item id or a hero id, so Type must match too, or an item could merge with a
        // hero of the same number.
        const auto first = std::find_if(merged.begin(), merged.end(), [&](const auto& item) {
            return item.ID == cell.ID && item.Type == cell.Type;
        });
        // Merging adds up Number, and SetNumber writes the total to ShowNumber as well, so an
        // earlier ShowNumber is lost.
        if (cell.IsVip)
            vip.push_back(cell);
        else if (first != merged.end())
            first->SetNumber(first->Number + cell.Number);
        else
            merged.push_back(cell.CopySelf());
    }
    merged.insert(merged.end(), vip.begin(), vip.end());
    return merged;
}

// Heroes are not merged, so the same hero won twice stays in the list twice.
std::vector<VORewardInfo> GetRewardListExceptDuplicate(const std::vector<VORewardInfo>& rewards)
{
    std::vector<VORewardInfo> merged;
    std::vector<VOItemInfo> items;
    for (const VORewardInfo& reward : rewards) {
        if (reward.RewardType == ItemReward)
            items.push_back(reward.ItemInfo);
        else
            merged.push_back(reward);
    }
    // These rewards are built anew from the merged items, so IsDouble comes from the item, not
    // from the reward that held it.
    for (VOItemInfo& item : GetRewardListExceptDuplicate(std::move(items))) merged.emplace_back(std::move(item));
    return merged;
}

}
