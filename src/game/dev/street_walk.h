#pragma once
#include "engine/base/math.h"

#include <vector>

namespace game {

struct EmptyPush { // a place where an invisible obstacle stops a leader who walks in this direction
    engine::Vec3 Place, Way;
};

// Searches the paths from the starts to the ends in the loaded scene, over the whole width of the street. Returns at
// most one result for each two metres.
std::vector<EmptyPush> FindEmptyPushes(const std::vector<engine::Vec3>& starts,
                                       const std::vector<engine::Vec3>& ends);

// Returns walkable places where the battle's camera cannot show the leader, at most one for each ten metres.
std::vector<engine::Vec3> FindUnseen(const std::vector<engine::Vec3>& starts);

}
