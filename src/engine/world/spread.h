#pragma once
#include "engine/base/math.h"

#include <vector>

namespace engine {

// A figure of the crowd as others feel it, seen from above.
struct Standing {
    enum class Way { Fixed, Resting, Walking };
    Vec2 Place;
    float Radius = 0;
    Way Does = Way::Walking;
    float Left = 0; // metres to its goal, along its path
    int Figure = 0; // in the crowd
};

// Moves figures apart until they no longer overlap. Walking figures make room for resting ones, and all for fixed
// ones. Of two walking figures only the one with the longer path left makes room: so the first one always gets on, a
// crowd passes narrow places, and the inner ring around a goal stands still.
struct Throng {
    std::vector<Standing> All; // in any order, and in another one afterwards
    void Spread();

private:
    std::vector<std::pair<Standing*, Standing*>> m_Close; // kept for its memory
};

}
