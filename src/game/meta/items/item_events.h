#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

#include <string>

namespace game {

struct DBItemUpdateEvent : DBResponseEvent {
    enum { Refused, Gained, Used };
    int Statu = Refused;
    int ItemId = 0, ItemNum = 0; // of what was used
};

struct DBSelectBoxExchangeEvent : DBResponseEvent {}; // boxes were opened

struct ItemReport { // for whoever counts what comes and goes
    enum What { Item, Role, Chip, Relic };
    bool IsGain = false;
    int ItemId = 0, Num = 0;
    std::string Reason; // how it was gained, or what for it was used
    What Kind = Item;   // what ItemId is the number of
};

}
