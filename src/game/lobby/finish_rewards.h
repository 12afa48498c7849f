#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/stage_view.h"

#include <string>
#include <vector>

// What a battle brings.
namespace game {

struct FinishRewards {
    std::vector<VOUIItemInfo> Items; // given already; the best first, without the player's experience
    std::vector<VOUIItemInfo> Paid;  // what they were given for: boxes closed, nothing doubled
    int UpLevel = 0;                 // levels that the experience brought
    bool IsFreeAd = false;           // doubled at once: the player owns the pack without adverts
};

struct FinishedBattle {
    VOStageInfo Stage;
    BattleModeEnum Mode{};
    BattleFinishResultEnum Result{};
    FinishRewards Rewards;
    int Layer = 0;                           // of the tower
    std::string WhyLost = {}, HowClose = {}; // lines of a defeat
    bool IsDoubled = false;
};
// At the moment in which it is decided, before all pictures and words: who closes the game then keeps what he has won.
FinishedBattle SettleBattle(BattleFinishResultEnum result, const VOStageInfo& stage);
void SettleLateDrops(FinishedBattle& battle); // what was left or found since; each time only the new

// Of a victory; in the tower a defeat pays as well.
FinishRewards GrantRewards(BattleModeEnum mode, const VOStageInfo& stage, const std::vector<VOItemInfo>& drops,
                           const std::string& reason);

bool DoublesBillsOnly(const VOStageInfo& stage); // normal stages of chapters

// Gives once more what can be doubled, and adds it to the list, marked.
void GrantDouble(const VOStageInfo& stage, std::vector<VOUIItemInfo>& items);

}
