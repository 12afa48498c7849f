#pragma once
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/views/relic_view.h"

#include <vector>

// What relics and their boxes tell.
namespace game {

struct AddRelicData {
    int RelicId = 0, Number = 0;
    bool Wear = false; // it was put into a slot at once
};
struct DBRelicAddEvent {
    std::vector<AddRelicData> RelicData;
};
struct DBRelicBoxOpenEvent : DBResponseEvent {
    VORelicGetPopupInfo RelicPopupData;
};
struct DBRelicBoxLevelRewardReceiveEvent {};
struct DBRelicGridUnlockEvent : DBResponseEvent {}; // refused: the diamonds were short
struct DBRelicWearEvent {
    int WearRelicId = 0;
};
struct DBRelicUnstallEvent {
    int RelicId = 0;
};
struct DBRelicLevelUpEvent {};

}
