#pragma once
#include "game/core/enums/tasks.h"
#include "game/save/records/activity_records.h"
#include "game/save/views/reward_view.h"

#include <string>
#include <vector>

namespace game {

struct DRTaskLib;

// A task as lists and its popup show it.
struct VOTaskProgressInfo {
    int TaskId = 0;
    TaskEnum TaskType = TaskEnum::Normal;
    int TaskCategory = 0; // 3 is an achievement
    std::string TaskName;
    float TaskCurrentProgress = 0, TaskTotalProgress = 0; // never beyond the total
    std::vector<VORewardInfo> TaskRewardInfoList;         // the points for the boxes first
    int TaskActivity = 0;                                 // these points
    int TaskState = 0;                                    // see RewardState

    explicit VOTaskProgressInfo(const DBTaskProgress& saved);
};

struct VOTaskAchieveProgressInfo { // an achievement with the rewards of the goals that lie behind; no page shows one
    int TaskId = 0;
    TaskEnum TaskType = TaskEnum::Normal;
    std::string TaskName, TaskDesc;
    float TaskCurrentProgress = 0, TaskTotalProgress = 0; // as they were saved
    std::vector<VORewardInfo> TaskRewardInfoList;
    int TaskState = 0;

    explicit VOTaskAchieveProgressInfo(const DBTaskProgress& saved);
    size_t GetRewardIndex() const; // the last goal that he is beyond

private:
    const DRTaskLib* m_DrTaskLib;
};

struct VOTaskActivityProcess { // a box for points
    int Index = 0, Progress = 0, State = 0;
    std::vector<VOItemInfo> RewardItemInfoList;

    VOTaskActivityProcess(const DBTaskActivityProgress& saved, int taskType, int taskLevel);
};

}
