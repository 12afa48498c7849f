#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/stage_view.h"

#include <string>
#include <vector>

// The rewards of a battle.
namespace game {

struct FinishRewards {
    std::vector<VOUIItemInfo> Items; // already granted; best first; without the player's experience
    int UpLevel = 0;                 // player levels gained
    bool IsFreeAd = false;           // rewards doubled without an advert: the player bought the removal of adverts
};

struct FinishedBattle {
    VOStageInfo Stage;
    BattleModeEnum Mode{};
    BattleFinishResultEnum Result{};
    FinishRewards Rewards;
    int Layer = 0;                           // floor of the tower
    std::string WhyLost = {}, HowClose = {}; // texts after a defeat
    bool IsDoubled = false;
};
// Grants and saves everything as soon as the battle is decided, so that closing the game early loses no reward.
FinishedBattle SettleBattle(BattleFinishResultEnum result, const VOStageInfo& stage);

// Grants the rewards of a victory; in the tower also those of a defeat.
FinishRewards GrantRewards(BattleModeEnum mode, const VOStageInfo& stage, const std::vector<VOItemInfo>& drops,
                           const std::string& reason);

bool DoublesBillsOnly(const VOStageInfo& stage); // true for normal stages of chapters

// Grants again everything that can be doubled, and adds it to `items`, marked as Added.
void GrantDouble(const VOStageInfo& stage, std::vector<VOUIItemInfo>& items);

}
