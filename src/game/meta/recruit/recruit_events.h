#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

namespace game {

struct DBRecruitEvent : DBResponseEvent { // somebody was drawn, or something; or a draw was refused
    int RecruitCardGroup = 0, RecruitTimes = 0;
    CommonGetRewardFormData RewardData;
};

}
