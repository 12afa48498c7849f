#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

#include <vector>

// What relics, their boxes and recruiting tell.
namespace game {

struct AddRelicData {
    int RelicId = 0, Number = 0;
    bool Wear = false; // it was put into a slot at once
};
struct DBRelicAddEvent {
    std::vector<AddRelicData> RelicData;
};
struct DBRelicBoxOpenEvent : DBResponseEvent {
    int KeyId = 0; // the item that opened it
    std::vector<AddRelicData> RelicList;
};
struct DBRecruitEvent : DBResponseEvent {
    int RecruitCardGroup = 0, RecruitTimes = 0;
    CommonGetRewardFormData RewardData;
};

}
