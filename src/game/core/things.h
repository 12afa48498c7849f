#pragma once
#include "game/core/question.h"

namespace game {

inline const Question<int(int itemId)> GetItemNum{0}; // in the player's bag

}
