#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowReward(const VOUIItemInfo& reward);      // what it is; nothing is given
void ShowGetReward(CommonGetRewardFormData data); // heroes first, then the popup; several wait for each other
void ShowGetRewardInLobby(CommonGetRewardFormData data); // not asked for: when he looks at the lobby and nothing else

}
