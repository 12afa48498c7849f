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
    float Left = 0; // metres to its goal
    int Figure = 0; // in the crowd
};

// Moves them apart until nobody stands in another. Who walks makes room for who rests, and all for the fixed ones; of
// two who walk, the one behind gives way more. So a crowd fills the ring around its goal, and the inner ones stand.
struct Throng {
    std::vector<Standing> All; // in any order, and in another one afterwards
    void Spread();

private:
    std::vector<std::pair<Standing*, Standing*>> m_Close; // kept for its memory
};

}
