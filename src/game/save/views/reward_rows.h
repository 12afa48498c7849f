#pragma once
#include "game/data/cell_readers.h"
#include "game/save/views/reward_view.h"

#include <vector>

// What tables and records name as rewards and costs, as views.
namespace game::RewardUtility {

VORewardInfo ParseRewardSingle(const Reward& reward);
std::vector<VORewardInfo> ParseRewardInfo(const DataRow& row, const IntLists& cell); // what is none is left out
std::vector<VOItemInfo> ParseItemInfo(const DataRow& row, const IntLists& cell);     // costs

VOUIItemInfo VOItemInfoToVOUIItemInfo(const VOItemInfo& item);
VOUIItemInfo VORoleInfoToVOUIItemInfo(const VONewRoleInfo& role);
VOUIItemInfo VORewardInfoToVOUIItemInfo(const VORewardInfo& reward);
std::vector<VOUIItemInfo> VORewardInfoListToVOUIItemInfoList(const std::vector<VORewardInfo>& rewards);
std::vector<VOUIItemInfo> Cells(const DataRow& row, const IntLists& cell); // as pages show them

// The same things together; VIP entries stay by themselves at the end.
std::vector<VOItemInfo> GetRewardListExceptDuplicate(std::vector<VOItemInfo> items);
std::vector<VOUIItemInfo> GetRewardListExceptDuplicate(const std::vector<VOUIItemInfo>& cells);
std::vector<VORewardInfo> GetRewardListExceptDuplicate(const std::vector<VORewardInfo>& rewards); // heroes first

}
