#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowReward(const VOUIItemInfo& reward);      // what it is; nothing is given
void ShowGetReward(CommonGetRewardFormData data); // heroes first, then the popup; several wait for each other

}
