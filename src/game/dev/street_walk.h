#pragma once
#include "engine/base/math.h"

#include <vector>

namespace game {

struct EmptyPush { // a leader who walks this way stops there, and nobody sees why
    engine::Vec3 Place, Way;
};

// On the ways that lead from a start to each of these places in the loaded scene, from kerb to kerb: one for each two
// metres.
std::vector<EmptyPush> FindEmptyPushes(const std::vector<engine::Vec3>& starts,
                                       const std::vector<engine::Vec3>& ends);

// Where a leader can walk from these starts and the battle's camera cannot follow: one place for each ten metres.
std::vector<engine::Vec3> FindUnseen(const std::vector<engine::Vec3>& starts);

}
