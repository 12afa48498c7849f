#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

struct DRDailyMissionStage;

// A stage of a daily mission, as its pages show it and as its battle is configured by it.
struct VODailyMissionStageInfo {
    int StageId = 0;
    int State = 0; // see StageState
    DailyMissionType StageMode = DailyMissionType::NONE;
    int DailyMissionId = 0, Order = 0;
    int UnlockPlayerLevel = 0;
    std::string UnlockStageStr;
    std::vector<int> BattleIdList, SceneConfigIdList; // the first of each counts
    std::vector<int> MonsterInfo;                     // whom the team page shows
    std::vector<VOUIItemInfo> StageRewards;
    std::vector<std::vector<int>> VIPRewards;
    std::vector<int> RecommendRole;
    int EndAdSwitch = 0; // 1: the reward can be doubled by an advert
    int RecommendBattle = 0;

    VODailyMissionStageInfo() = default;
    VODailyMissionStageInfo(const DRDailyMissionStage& row, int state);
};

}
