#include "game/meta/items/reward_utility.h"

#include "game/core/names.h"
#include "game/core/question.h"
#include "game/save/views/role_view.h"

namespace game::RewardUtility {

VORewardInfo ParseRewardSingle(const std::vector<int>& row)
{
    if (row.at(0) == 1) return VORewardInfo(VOItemInfo(row.at(1), row.at(2)));
    if (row.at(0) == 2) return VORewardInfo(VONewRoleInfo(row.at(1)));
    engine::Fail("a reward is an item (1) or a hero (2), not {0}", row.at(0));
}

std::vector<VORewardInfo> ParseRewardInfo(const IntLists& rows)
{
    std::vector<VORewardInfo> rewards;
    for (const auto& row : rows) rewards.push_back(ParseRewardSingle(row));
    return rewards;
}

std::vector<VOItemInfo> ParseItemInfo(const IntLists& rows)
{
    std::vector<VOItemInfo> items;
    for (const auto& row : rows) items.emplace_back(row.at(1), row.at(2));
    return items;
}

VOItemInfo ParseItemInfo(const std::vector<int>& row)
{
    if (row.size() == 2) return {row[0], row[1]};
    if (row.size() == 3 && row[0] == 1) return {row[1], row[2]};
    engine::Fail("其他类型奖励 转换出错");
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
    cell.PropSituation = item.IsDouble ? 3 : 0;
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
    cell.IsNew = !IsRoleUnLock(role.RoleId);
    return cell;
}

VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward)
{
    return reward.RewardType == 1 ? VOItemInfoToVOUIItemInfo(reward.ItemInfo)
                                  : VORoleInfoToVOUIItemInfo(*reward.RoleInfo);
}

std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards)
{
    std::vector<VOUIItemInfo> cells;
    for (const VORewardInfo& reward : rewards) cells.push_back(VORewardInfoToVOUIItemInfo(reward));
    return cells;
}

}
