#pragma once
#include "game/save/views/item_view.h"

#include <vector>

// Draws from a card group at the player's level: relic boxes, the shop's chests and its exchange. Nothing is given.
namespace game::CardUtility {

struct ExtractCardItemInfo { // a relic
    int ItemId = 0, ItemNumber = 0;
};

std::vector<ExtractCardItemInfo> ExtractCardData(int group, int times); // relics of heroes who are owned, if any
std::vector<VOUIItemInfo> ExtractCard(int group, int times);
VOUIItemInfo ExtractCardOnlyRole(int group); // a hero's fragments

}
