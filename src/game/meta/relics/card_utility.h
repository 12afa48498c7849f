#pragma once
#include "game/save/views/item_view.h"

#include <vector>

// Chooses random cards for relic boxes and shop goods, by card group and player level. Grants nothing.
namespace game::CardUtility {

// A relic drawn at random from a card group.
struct ExtractCardItemInfo {
    int ItemId = 0, ItemNumber = 0;
};

// Chooses `times` relics at random. If the group contains relics of heroes that the player owns, chooses only these.
std::vector<ExtractCardItemInfo> ExtractCardData(int group, int times);
std::vector<VOUIItemInfo> ExtractCard(int group, int times);
VOUIItemInfo ExtractCardOnlyRole(int group); // randomly chooses fragments of one hero

}
