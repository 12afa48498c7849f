#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowReward(const VOUIItemInfo& reward);      // what it is; nothing is given
void ShowGetReward(CommonGetRewardFormData data); // the popup; several come one after the other

}
