#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

struct DRDailyMissionStage;

// A stage of a daily mission, with all data that its pages and its battle need.
struct VODailyMissionStageInfo {
    int StageId = 0;
    int State = 0; // values: see StageState
    DailyMissionType StageMode = DailyMissionType::NONE;
    int DailyMissionId = 0, Order = 0;
    int UnlockPlayerLevel = 0;
    std::string UnlockStageStr;
    std::vector<int> BattleIdList, SceneConfigIdList; // only the first id of each list is used
    std::vector<int> MonsterInfo;                     // monsters shown on the team page
    std::vector<VOUIItemInfo> StageRewards;
    std::vector<std::vector<int>> VIPRewards;
    std::vector<int> RecommendRole;
    int EndAdSwitch = 0; // 1: an advert can double the reward
    int RecommendBattle = 0;

    VODailyMissionStageInfo() = default;
    VODailyMissionStageInfo(const DRDailyMissionStage& row, int state);
};

}
