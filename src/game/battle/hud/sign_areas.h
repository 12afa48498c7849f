#pragma once
#include "engine/base/pool.h"
#include "game/core/engine_names.h"

#include <algorithm>

namespace engine {
class Widget;
}

namespace game {

struct ScreenArea;
using ScreenAreas = engine::PooledVector<ScreenArea>;

// A rectangle on the screen, in interface units.
struct ScreenArea {
    Vec2 Min, Max;

    bool Overlaps(const ScreenArea& other) const
    {
        return Min.X < other.Max.X && other.Min.X < Max.X && Min.Y < other.Max.Y && other.Min.Y < Max.Y;
    }
    bool OverlapsAny(const ScreenAreas& others) const
    {
        return std::any_of(others.begin(), others.end(), [this](const ScreenArea& other) { return Overlaps(other); });
    }
};

inline constexpr float CoveringSignAlpha = 0.3f; // opacity of a sign while it covers something more important

// Keeps the signs of a battle from hiding what is more important. The most important comes first:
// 1. heroes, recruits, gears to collect, and tips at the top of the screen
// 2. speech bubbles
// 3. skill cards, and messages at the left edge
// 4. markers that point at targets outside the screen
// Makes signs of 2 and 3 transparent while they cover something more important. Returns the areas of 1 to 3, for
// which markers move aside. Call it in each frame.
ScreenAreas FadeCoveringSigns(engine::Widget& battleForm, float realElapsed);

}
