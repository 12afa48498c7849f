#pragma once
#include "game/core/question.h"

// What fighters ask of the battle around them and of features that may not be there.
namespace game {

inline const Question<int()> AliveHeroes{1};
inline const Question<bool()> IsTimeStopped{false}; // by a hero's skill

}
