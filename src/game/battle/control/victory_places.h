#pragma once
#include "game/battle/population/battle_role_group.h"

namespace game {

// Returns a place for each hero for the picture after a victory, in their order: clear of walls and fences, inside
// the picture, not crossed by scenery, and not in front of another hero. A hero keeps its place if that is good, or
// if no better one is near.
std::vector<Vec3> FindVictoryPositions(const Roles& heroes);

}
