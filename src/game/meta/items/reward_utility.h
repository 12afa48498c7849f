#pragma once
#include "game/data/lists.h"
#include "game/save/views/reward_view.h"

#include <vector>

// What stands in the tables' reward columns, as views.
namespace game::RewardUtility {

std::vector<VORewardInfo> ParseRewardInfo(const IntLists& rows); // [1, item, count] or [2, hero, _]
VORewardInfo ParseRewardSingle(const std::vector<int>& row);
std::vector<VOItemInfo> ParseItemInfo(const IntLists& rows); // [_, item, count]
VOItemInfo ParseItemInfo(const std::vector<int>& row);       // [item, count] or [1, item, count]

VOUIItemInfo VOItemInfoToVOUIItemInfo(const VOItemInfo& item);
VOUIItemInfo VORoleInfoToVOUIItemInfo(const VONewRoleInfo& role);
VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward);
std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards);

}
