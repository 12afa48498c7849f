#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

// What the days' features tell when somebody has taken something.
namespace game {

struct DBTaskDailyRefreshEvent : DBResponseEvent {
    int TaskType = 0; // 1 daily, 2 weekly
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
    int Index = 0; // of the box
    CommonGetRewardFormData GetRewardFormData;
};
struct DBSingninReceiveRewardEvent : DBResponseEvent {
    int DayIndex = 0;
    CommonGetRewardFormData GetRewardFormData;
};
struct DBOffLineRewardReceiveEvent : DBResponseEvent {
    CommonGetRewardFormData Reward;
};
struct DBOffLineRewardHangupEvent : DBResponseEvent { // a fast patrol
    CommonGetRewardFormData Reward;
};

}
