#pragma once
#include "engine/base/math.h"

#include <vector>

namespace game {

struct EmptyPush { // a place where an invisible obstacle stops a leader who walks in this direction
    engine::Vec3 Position, Direction;
};

// Searches the loaded scene for places where an invisible obstacle stops the leader, over the whole width of the
// streets from `starts` to `ends`. Returns at most one place for each two metres.
std::vector<EmptyPush> FindEmptyPushes(const std::vector<engine::Vec3>& starts,
                                       const std::vector<engine::Vec3>& ends);

// Returns walkable places where the battle's camera cannot show the leader, at most one for each ten metres.
std::vector<engine::Vec3> FindUnseen(const std::vector<engine::Vec3>& starts);

}
