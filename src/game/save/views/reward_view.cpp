/*
 * Builds a reward from a save record, an item or a hero, filling only the member that matches
 * RewardType.
 */
#include "game/save/views/reward_view.h"

#include "game/data/cell_readers.h"
#include "game/save/records/activity_records.h"
#include "game/save/views/role_view.h"

namespace game {

VORewardInfo::VORewardInfo(const DBRewardInfo& saved) : RewardType(saved.rewardType)
{
    if (RewardType == ItemReward) ItemInfo = VOItemInfo(saved.id, saved.num, saved.isVip);
    if (RewardType == RoleReward) RoleInfo = std::make_shared<VONewRoleInfo>(saved.id);
}

VORewardInfo::VORewardInfo(VOItemInfo item) : RewardType(1), IsDouble(item.IsDouble), ItemInfo(std::move(item)) {}

VORewardInfo::VORewardInfo(VONewRoleInfo role)
    : RewardType(2), RoleInfo(std::make_shared<VONewRoleInfo>(std::move(role)))
{}

VORewardInfo VORewardInfo::CopySelf() const
{
    // IsDouble is kept on the copied reward but reset on its item, because ItemInfo.CopySelf
    // clears it there.
    VORewardInfo copy;
    copy.RewardType = RewardType;
    copy.IsDouble = IsDouble;
    copy.ItemInfo = ItemInfo.CopySelf();
    return copy;
}

}
