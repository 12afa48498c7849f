#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

namespace game {

// Fired after a draw, also after a refused one.
struct DBRecruitEvent : DBResponseEvent {
    int RecruitCardGroup = 0, RecruitTimes = 0;
    CommonGetRewardFormData RewardData;
};

}
