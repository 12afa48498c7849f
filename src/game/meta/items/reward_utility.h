#pragma once
#include "game/data/lists.h"
#include "game/save/views/reward_view.h"
#include "game/ui/reward_data.h"

#include <vector>

// The one road for rewards: what tables, saves and draws name becomes views, and Grant gives it to the player.
namespace game::RewardUtility {

// Opens every box, gives new heroes, turns those who are owned into fragments and what cannot be kept into star dust,
// and adds the items with one save. Entry i of OriginUIItemInfos became entry i of NewUIItemInfos.
CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason);

// The same things together; VIP entries stay by themselves at the end.
std::vector<VOItemInfo> GetRewardListExceptDuplicate(std::vector<VOItemInfo> items);
std::vector<VOUIItemInfo> GetRewardListExceptDuplicate(const std::vector<VOUIItemInfo>& cells);

// Draws by weight: [item, least, most, weight], and [hero, weight].
VOUIItemInfo PropWeightReward(const IntLists& library, float recruitFactor = 1);
VOUIItemInfo RoleWeightReward(const IntLists& library);
VOUIItemInfo GetRandomReward(bool isDouble, int boxId); // what a random box holds
IntLists FilterRoleFragLib(const IntLists& library);    // without fragments of special heroes who are not owned;
IntLists FilterWeaponFragLib(const IntLists& library);  // all, when nothing else is left

std::vector<VORewardInfo> ParseRewardInfo(const IntLists& rows); // [1, item, count] or [2, hero, _]
VORewardInfo ParseRewardSingle(const std::vector<int>& row);
std::vector<VOItemInfo> ParseItemInfo(const IntLists& rows); // [_, item, count]
VOItemInfo ParseItemInfo(const std::vector<int>& row);       // [item, count] or [1, item, count]

VOUIItemInfo VOItemInfoToVOUIItemInfo(const VOItemInfo& item);
VOUIItemInfo VORoleInfoToVOUIItemInfo(const VONewRoleInfo& role);
VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward);
std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards);

}
