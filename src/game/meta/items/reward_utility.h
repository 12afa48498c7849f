#pragma once
#include "game/data/shapes.h"
#include "game/save/views/reward_view.h"
#include "game/ui/reward_data.h"

#include <vector>

namespace game {
struct LibraryRow;
}

// The one road for rewards: what tables, saves and draws name becomes views, and Grant gives it to the player.
namespace game::RewardUtility {

// Opens every box, gives new heroes, turns those who are owned into fragments and what cannot be kept into star dust,
// and adds the items with one save. Entry i of OriginUIItemInfos became entry i of NewUIItemInfos.
CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason);

// The same things together; VIP entries stay by themselves at the end.
std::vector<VOItemInfo> GetRewardListExceptDuplicate(std::vector<VOItemInfo> items);
std::vector<VOUIItemInfo> GetRewardListExceptDuplicate(const std::vector<VOUIItemInfo>& cells);

// Draws from a library of the row, as its LibWeight says. The factor scales what its NormalLib gives.
VOUIItemInfo Draw(const LibraryRow& row, float recruitFactor = 1);
VOUIItemInfo GetRandomReward(bool isDouble, int boxId); // what a random box holds
VOUIItemInfo PropWeightReward(const Library& library, float recruitFactor = 1);
VOUIItemInfo RoleWeightReward(const Library& library);
// Without fragments of special heroes who are not owned; all, when nothing else is left.
Library FilterRoleFragLib(const Library& library);
Library FilterWeaponFragLib(const Library& library);

VORewardInfo ParseRewardSingle(const Reward& reward);
std::vector<VORewardInfo> ParseRewardInfo(const DataRow& row, const IntLists& cell); // what is none is left out
std::vector<VOItemInfo> ParseItemInfo(const DataRow& row, const IntLists& cell);     // costs

VOUIItemInfo VOItemInfoToVOUIItemInfo(const VOItemInfo& item);
VOUIItemInfo VORoleInfoToVOUIItemInfo(const VONewRoleInfo& role);
VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward);
std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards);

}
