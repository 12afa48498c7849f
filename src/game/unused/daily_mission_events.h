#pragma once
#include "game/save/response_event.h"
#include "game/save/views/reward_view.h"

#include <vector>

namespace game {

// Reports that the player has claimed the reward of a daily mission's stage.
struct DBDailyMissionReceiveRewardEvent : DBResponseEvent {
    int StageId = 0;
    std::vector<VORewardInfo> RewardList;
};

}
