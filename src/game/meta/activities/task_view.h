#pragma once
#include "game/core/enums/tasks.h"
#include "game/save/records/activity_records.h"
#include "game/save/views/reward_view.h"

#include <string>
#include <vector>

namespace game {

struct DRTaskLib;

// The data of a task for lists and popups.
struct VOTaskProgressInfo {
    int TaskId = 0;
    TaskEnum TaskType = TaskEnum::Normal;
    int TaskCategory = 0; // a TaskManager::Kind: 1 daily, 2 weekly, 3 achievement
    std::string TaskName;
    float TaskCurrentProgress = 0, TaskTotalProgress = 0; // current progress is at most the total
    std::vector<VORewardInfo> TaskRewardInfoList;         // the reward in points comes first
    int TaskActivity = 0;                                 // points that the task adds; enough points unlock boxes
    int TaskState = 0;                                    // a RewardState

    explicit VOTaskProgressInfo(const DBTaskProgress& saved);
};

// An achievement with the reward of the last goal that the player has exceeded. Not shown on any page.
struct VOTaskAchieveProgressInfo {
    int TaskId = 0;
    TaskEnum TaskType = TaskEnum::Normal;
    std::string TaskName, TaskDesc;
    float TaskCurrentProgress = 0, TaskTotalProgress = 0; // the saved progress, which can exceed the total
    std::vector<VORewardInfo> TaskRewardInfoList;
    int TaskState = 0;

    explicit VOTaskAchieveProgressInfo(const DBTaskProgress& saved);
    size_t GetRewardIndex() const; // index of the last exceeded goal; also 0 if the player has exceeded no goal

private:
    const DRTaskLib* m_DrTaskLib;
};

// A box of rewards that the player unlocks with points from tasks.
struct VOTaskActivityProcess {
    int Index = 0, Progress = 0, State = 0;
    std::vector<VOItemInfo> RewardItemInfoList;

    VOTaskActivityProcess(const DBTaskActivityProgress& saved, int taskType, int taskLevel);
};

}
