#pragma once
#include "engine/base/math.h"

#include <vector>

namespace game {

// A walkable position beside an obstacle without a visible object. Direction: from the position to the obstacle.
struct InvisibleObstacle {
    engine::Vec3 Position, Direction;
};

// Searches the loaded scene for invisible obstacles that stop the leader, over the whole width of the roads from
// `starts` to `ends`. Returns at most one for each two metres.
std::vector<InvisibleObstacle> FindInvisibleObstacles(const std::vector<engine::Vec3>& starts,
                                                      const std::vector<engine::Vec3>& ends);

// Returns walkable positions where the battle's camera cannot show the leader, at most one for each ten metres.
std::vector<engine::Vec3> FindPositionsOutOfView(const std::vector<engine::Vec3>& starts);

}
