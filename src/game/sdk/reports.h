#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/stage_view.h"

#include <string>

namespace engine {
class Scope;
}

// Events for statistics. Features fire them; reports.cpp sends them with the names that the platform and the server
// expect.
namespace game {

struct ClickReport {
    int Position; // number of the button in the report server's list; 0: not reported
    std::string Name;
    int Result; // 1: the button's action succeeded
};

struct EnterBattleReport { // the player sent the team to a battle
    VOStageInfo Stage;
    bool IsAgain = false; // true: the player started the battle again from the result page
};

struct BattleStartReport { // the battle began
    VOStageInfo Stage;
};

struct BattleReport { // a battle ended
    VOStageInfo Stage;
    BattleFinishResultEnum Result;
};

struct PurchaseReport { // a purchase in the shop, paid with money, items or an advert
    bool IsBuy;         // true: the player tries to buy; false: result of the purchase
    int GoodsId;
    std::string Position, Kind, Name, Price;
    bool Result;
};

struct AdReport { // Type 2: loading ended, 5: advert began, 6: advert ended; Result true: successful
    int Type;
    std::string Position;
    bool Result;
};

struct GuideReport { // a step of the tutorial began or ended
    int Step;
    bool IsDone;
};

struct ArchiveUploadRequest {}; // requests an upload of the archive after important progress

void SendReports(engine::Scope& scope); // sends reports until `scope` ends

}
