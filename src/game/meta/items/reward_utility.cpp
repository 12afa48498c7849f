#include "game/meta/items/reward_utility.h"

#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "game/core/common_utility.h"
#include "game/core/names.h"
#include "game/core/question.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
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
    for (const auto& row : rows) {
        if (row.size() == 3 && (row[0] == 1 || row[0] == 2))
            rewards.push_back(ParseRewardSingle(row));
        else
            LogOnce(engine::Level::Warning, "{0} is no reward: [1, item, count] or [2, hero, 1]",
                    engine::WriteJson(row));
    }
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

// ---- Giving

namespace {

bool Holds(const std::vector<int>& list, int id) { return std::find(list.begin(), list.end(), id) != list.end(); }

// Boxes opened, those in them too, and heroes one by one.
void Unpack(VOUIItemInfo cell, std::vector<VOUIItemInfo>& all, int depth = 0)
{
    const bool isBox = cell.Type == UIItemTypeEnum::RewardBox;
    if (!isBox && cell.Type != UIItemTypeEnum::Role) return all.push_back(std::move(cell));
    if (isBox && cell.RandomBoxId == 0)
        engine::Fail("道具:{0}类型为随机宝箱，但是配置表中没有配置对应的随机宝箱ID!", cell.ID);
    if (depth > 8) engine::Fail("the box {0} holds itself", cell.ID);
    const int count = cell.Number;
    cell.SetNumber(1);
    for (int i = 0; i < count; ++i) {
        if (isBox)
            Unpack(GetRandomReward(cell.PropSituation == 3, cell.RandomBoxId), all, depth + 1);
        else
            all.push_back(cell);
    }
}

VOUIItemInfo Convert(VOUIItemInfo cell, const std::string& reason)
{
    if (cell.Type == UIItemTypeEnum::Role) {
        if (!The<NewRoleManager>().IsRoleUnLock(cell.ID)) {
            The<NewRoleManager>().RewardRoleUnlock(cell.ID, reason);
            return cell;
        }
        const auto& row = engine::Rows<DRNewRoleBase>().Get(cell.ID);
        cell = VOItemInfoToVOUIItemInfo(VOItemInfo(row.RoleFragment, row.RoleTransformPiece));
    }
    return VOItemInfoToVOUIItemInfo(The<ItemManager>().GetTransformItemInfo(VOItemInfo(cell)));
}

}

CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason)
{
    CommonGetRewardFormData data;
    data.RewardSource = reason;
    for (VOUIItemInfo& cell : offered) Unpack(std::move(cell), data.OriginUIItemInfos);
    data.NewUIItemInfos.emplace();
    std::vector<VOItemInfo> items;
    for (const VOUIItemInfo& cell : data.OriginUIItemInfos) {
        data.NewUIItemInfos->push_back(Convert(cell, reason));
        const VOUIItemInfo& got = data.NewUIItemInfos->back();
        if (got.Type != UIItemTypeEnum::Role && got.Type != UIItemTypeEnum::Chip) items.emplace_back(got);
    }
    if (!items.empty()) The<ItemManager>().AddItemList(items, reason);
    return data;
}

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
        const auto first = std::find_if(merged.begin(), merged.end(),
                                        [&](const auto& one) { return one.ID == cell.ID && one.Type == cell.Type; });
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

VOUIItemInfo PropWeightReward(const IntLists& library, float recruitFactor)
{
    std::vector<int> weights;
    for (const auto& row : library) weights.push_back(row.at(3));
    const auto& row = library.at(size_t(CommonUtility::GetRandomIndexByWeight(weights)));
    int count = The<engine::Random>().Int(row.at(1), row.at(2) + 1);
    if (recruitFactor != 1) count = int(float(count) * recruitFactor);
    return VOItemInfoToVOUIItemInfo(VOItemInfo(row.at(0), count));
}

VOUIItemInfo RoleWeightReward(const IntLists& library)
{
    std::vector<int> weights;
    for (const auto& row : library) weights.push_back(row.at(1));
    return VORoleInfoToVOUIItemInfo(
        VONewRoleInfo(library.at(size_t(CommonUtility::GetRandomIndexByWeight(weights))).at(0)));
}

VOUIItemInfo GetRandomReward(bool isDouble, int boxId)
{
    const DRAdsReward& row = GetDRAdsReward(boxId);
    const auto draw = [&]() -> VOUIItemInfo {
        switch (CommonUtility::GetRandomIndexByWeight(row.LibWeight)) {
        case 0: return PropWeightReward(row.NormalLib);
        case 1: return PropWeightReward(row.ExpItemLib);
        case 2: return PropWeightReward(row.StarItemLib);
        case 3: return PropWeightReward(FilterRoleFragLib(row.RoleCardLib));
        case 4: return PropWeightReward(FilterWeaponFragLib(row.EquipCardLib));
        case 5: return RoleWeightReward(row.Role1Lib);
        case 6: return RoleWeightReward(row.Role2Lib2);
        default: return RoleWeightReward(row.Role3Lib);
        }
    };
    VOUIItemInfo reward = draw();
    if (isDouble) reward.PropSituation = 3;
    return reward;
}

IntLists FilterRoleFragLib(const IntLists& library)
{
    IntLists left = library;
    std::erase_if(left, [](const auto& row) {
        return Holds(GameConfig().SPECIAL_ROLE_FRAG_LIST, row.at(0)) &&
               !IsRoleUnLock(GetDRRoleBaseByFragIdNew(row.at(0)).Id);
    });
    return left.empty() ? library : left;
}

IntLists FilterWeaponFragLib(const IntLists& library)
{
    IntLists left = library;
    std::erase_if(left, [](const auto& row) {
        const DRNewRoleBase* hero = GetDRRoleBaseByWeaponIdNew(row.at(0));
        return Holds(GameConfig().SPECIAL_WEAPON_FRAG_LIST, row.at(0)) && (!hero || !IsRoleUnLock(hero->Id));
    });
    return left.empty() ? library : left;
}

}
