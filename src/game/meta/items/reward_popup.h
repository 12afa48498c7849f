#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowReward(const VOUIItemInfo& reward); // shows the details of a reward; grants nothing
// Shows rewards that have been granted: heroes first, then the reward popup. Further calls wait until the previous
// popup has closed and until the battle has ended. Called by managers, not by pages, because the player may have left
// the page.
void ShowGetReward(CommonGetRewardFormData data);
// Like ShowGetReward, but waits until the player is in the lobby with no other page open.
void ShowGetRewardInLobby(CommonGetRewardFormData data);

}
