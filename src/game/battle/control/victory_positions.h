#pragma once
#include "game/battle/population/battle_role_group.h"

namespace game {

// Returns a position for each hero for the picture after a victory, in the heroes' order: away from walls and fences,
// inside the picture, not crossed by scenery, and not in front of another hero. A hero keeps his position if it fits,
// or if no better one is near.
std::vector<Vec3> FindVictoryPositions(const Roles& heroes);

}
