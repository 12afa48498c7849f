#pragma once
#include "game/data/cell_readers.h"
#include "game/save/views/reward_view.h"

#include <vector>

// Converts rewards and costs in tables and saves to the data that forms show.
namespace game::RewardUtility {

VORewardInfo ParseRewardSingle(const Reward& reward);
std::vector<VORewardInfo> ParseRewardInfo(const DataRow& row, const IntLists& cell); // skips invalid rewards
std::vector<VOItemInfo> ParseItemInfo(const DataRow& row, const IntLists& cell); // reads the costs in a table cell

VOUIItemInfo VOItemInfoToVOUIItemInfo(const VOItemInfo& item);
VOUIItemInfo VORoleInfoToVOUIItemInfo(const VONewRoleInfo& role);
VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward);
std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards);
// reads the rewards in a table cell
std::vector<VOUIItemInfo> ParseRewardCells(const DataRow& row, const IntLists& cell);

// Merges entries for the same item. VIP rewards stay separate at the end.
std::vector<VOItemInfo> GetRewardListExceptDuplicate(std::vector<VOItemInfo> items);
std::vector<VOUIItemInfo> GetRewardListExceptDuplicate(const std::vector<VOUIItemInfo>& cells);
// Puts heroes first, then merges entries for the same item.
std::vector<VORewardInfo> GetRewardListExceptDuplicate(const std::vector<VORewardInfo>& rewards);

}
