#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

// Events of tasks, daily gifts and patrols, fired when the player collects a reward.
namespace game {

struct DBTaskDailyRefreshEvent : DBResponseEvent {
    int TaskType = 0; // 1: daily, 2: weekly
};
struct DBTaskDailyRewardReceiveEvent : DBResponseEvent {
    int TaskId = 0, TaskType = 0;
    CommonGetRewardFormData GetRewardFormData;
};
struct DBTaskAchieveRewardReceiveEvent : DBResponseEvent {
    int TaskId = 0;
    CommonGetRewardFormData GetRewardFormData;
};
struct DBTaskActivityRewardReceiveEvent : DBResponseEvent {
    int Index = 0; // index of the daily or weekly reward box, 0–4
    CommonGetRewardFormData GetRewardFormData;
};
struct DBSingninReceiveRewardEvent : DBResponseEvent {
    int DayIndex = 0;
    CommonGetRewardFormData GetRewardFormData;
};
struct DBOffLineRewardReceiveEvent : DBResponseEvent {
    CommonGetRewardFormData Reward;
};
// Fired after a quick patrol.
struct DBOffLineRewardHangupEvent : DBResponseEvent {
    CommonGetRewardFormData Reward;
};

}
