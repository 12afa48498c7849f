#pragma once
#include "game/core/enums/battles.h"
#include "game/save/views/item_view.h"

#include <string>
#include <vector>

// What a battle brings.
namespace game {

struct VOStageInfo;

struct FinishRewards {
    std::vector<VOUIItemInfo> Items; // given already; the best first, without the player's experience
    int UpLevel = 0;                 // levels that the experience brought
    bool IsFreeAd = false;           // doubled at once: the player owns the pack without adverts
};
// Of a victory; in the tower a defeat pays as well.
FinishRewards GrantRewards(BattleModeEnum mode, const VOStageInfo& stage, const std::vector<VOItemInfo>& drops,
                           const std::string& reason);

// Gives once more what can be doubled, and adds it to the list, marked. Normal stages of chapters double bills only.
void GrantDouble(const VOStageInfo& stage, std::vector<VOUIItemInfo>& items);

}
