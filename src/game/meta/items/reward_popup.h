#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowGetReward(CommonGetRewardFormData data); // the popup; several come one after the other

}
