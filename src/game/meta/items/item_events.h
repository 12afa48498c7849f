#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

#include <string>

namespace game {

struct DBItemUpdateEvent : DBResponseEvent {
    int Statu = 0;               // 1 gained, 2 used, 0 refused
    int ItemId = 0, ItemNum = 0; // of what was used
};

struct DBSelectBoxExchangeEvent : DBResponseEvent { // boxes were opened
    CommonGetRewardFormData Reward;
};

struct ItemReport { // for whoever counts what comes and goes
    bool IsGain = false;
    int ItemId = 0, Num = 0;
    std::string Reason; // how it was gained, or what for it was used
};

}
