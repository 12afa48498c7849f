#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowReward(const VOUIItemInfo& reward); // what it is; nothing is given
// Shows what was granted: heroes first, then the popup. Several wait for each other, and for the end of a battle.
// Whoever grants a reward calls this, not a page: the player may have left it.
void ShowGetReward(CommonGetRewardFormData data);
void ShowGetRewardInLobby(CommonGetRewardFormData data); // not asked for: when he looks at the lobby and nothing else

}
