#pragma once
#include "game/save/reward_data.h"

namespace game {

void ShowReward(const VOUIItemInfo& reward); // what it is; nothing is given
// Shows what was granted: heroes first, then the popup. Several wait for each other, and for the end of a battle.
// Called by managers that grant a reward, not by pages: the player may have left the page.
void ShowGetReward(CommonGetRewardFormData data);
void ShowGetRewardInLobby(CommonGetRewardFormData data); // not asked for: when he looks at the lobby and nothing else

}
