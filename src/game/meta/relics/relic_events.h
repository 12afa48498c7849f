#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/views/relic_view.h"

#include <vector>

// Events of relics and relic boxes.
namespace game {

struct AddRelicData {
    int RelicId = 0, Number = 0;
    bool Wear = false; // true: the new relic replaced a worn one
};
struct DBRelicAddEvent {
    std::vector<AddRelicData> RelicData;
};
struct DBRelicBoxOpenEvent : DBResponseEvent {
    VORelicGetPopupInfo RelicPopupData;
};
struct DBRelicBoxLevelRewardReceiveEvent {
    CommonGetRewardFormData Reward;
};
// Fired when a slot was unlocked; FAILURE: too few diamonds.
struct DBRelicGridUnlockEvent : DBResponseEvent {};
struct DBRelicWearEvent {
    int WearRelicId = 0;
};
struct DBRelicUnstallEvent {
    int RelicId = 0;
};
struct DBRelicLevelUpEvent {};

}
