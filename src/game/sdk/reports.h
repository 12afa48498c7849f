#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/stage_view.h"

#include <string>

namespace engine {
class Scope;
}

// For whoever counts what players do. Features fire these; the fields and words of the outside stand in reports.cpp.
namespace game {

struct ClickReport {
    int Position; // of the button, in the list of all that are counted
    std::string Name;
    int Result; // 1: it did what it says
};

struct SetOffReport { // the team is sent out
    VOStageInfo Stage;
    bool IsAgain = false; // from the page after a battle
};

struct BattleStartReport { // the fight began
    VOStageInfo Stage;
};

struct BattleReport { // a battle was fought to its end
    VOStageInfo Stage;
    BattleFinishResultEnum Result;
};

struct PurchaseReport { // in the shop, whatever it cost
    bool IsBuy;         // true: an attempt; false: what came of it
    int GoodsId;
    std::string Position, Kind, Name, Price;
    bool Result;
};

struct AdReport { // 2 loaded or not, 5 begun, 6 closed: with the reward or without
    int Type;
    std::string Position;
    bool Result;
};

struct GuideReport { // of the guide for new players: a step has begun, or is done
    int Step;
    bool IsDone;
};

struct ArchiveReport {}; // a good moment to take the save to the cloud

void SendReports(engine::Scope& run); // from now on

}
