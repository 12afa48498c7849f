#pragma once
#include "engine/base/math.h"

#include <vector>

namespace engine {

// An agent or obstacle of the crowd, seen from above.
struct CrowdBody {
    enum class Movement { Fixed, Resting, Walking };
    Vec2 Position;
    float Radius = 0;
    Movement Mode = Movement::Walking;
    float RemainingPath = 0; // metres to the agent's goal
    int AgentIndex = 0;      // index of the agent in the crowd
};

// Moves agents apart until they no longer overlap. Walking agents make room for resting ones, and both for fixed
// ones. If two agents walk, only the one with the longer remaining path makes room. So the agent with the shorter
// path can always continue, crowds pass narrow gaps, and agents that have reached a common goal stay there.
struct CrowdSpacing {
    std::vector<CrowdBody> All; // agents and obstacles; Spread changes their order
    void Spread();

private:
    std::vector<std::pair<CrowdBody*, CrowdBody*>> m_Close; // pairs of neighbours; Spread refills it, reusing memory
};

}
