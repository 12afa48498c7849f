#pragma once
#include "game/data/shapes.h"
#include "game/save/reward_data.h"
#include "game/save/views/reward_rows.h"

#include <vector>

namespace game {
struct LibraryRow;
}

// The one road for rewards: what tables, saves and draws name becomes views, and Grant gives it to the player.
namespace game::RewardUtility {

// Opens every box, gives new heroes, turns those who are owned into fragments and what cannot be kept into star dust,
// and adds the items with one save. Entry i of OriginUIItemInfos became entry i of NewUIItemInfos.
CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason);

// Draws from a library of the row, as its LibWeight says. The factor scales what its NormalLib gives.
VOUIItemInfo Draw(const LibraryRow& row, float recruitFactor = 1);
VOUIItemInfo GetRandomReward(bool isDouble, int boxId); // what a random box holds
VOUIItemInfo PropWeightReward(const Library& library, float recruitFactor = 1);
VOUIItemInfo RoleWeightReward(const Library& library);
// Without fragments of special heroes who are not owned; all, when nothing else is left.
Library FilterRoleFragLib(const Library& library);
Library FilterWeaponFragLib(const Library& library);
std::vector<VOItemInfo> FilterFragLib(std::vector<VOItemInfo> items); // likewise, though nothing may be left

}
