#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

#include <string>

namespace game {

struct DBItemUpdateEvent : DBResponseEvent {
    enum { Refused, Gained, Used };
    int Statu = Refused;
    int ItemId = 0, ItemNum = 0; // only set if Statu is Used
};

struct DBSelectBoxExchangeEvent : DBResponseEvent { // fired after choice boxes were opened
    CommonGetRewardFormData Reward;
};

struct ItemReport { // for statistics about gained and used items
    enum ItemKind { Item, Role, Chip, Relic };
    bool IsGain = false;
    int ItemId = 0, Num = 0;
    std::string Reason;   // source of a gained item or purpose of a used item
    ItemKind Kind = Item; // whether ItemId is an item, hero, chip or relic
};

}
