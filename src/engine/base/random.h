#pragma once
#include "engine/base/math.h"

#include <cstdint>
#include <iterator>

namespace engine {

class Random {
public:
    Random() { Seed(1); }
    void Seed(uint64_t seed);
    int Int(int low, int high); // a random number from low to high − 1; low if both are equal
    float Float(float low, float high);
    template <class List>
    const auto& OneOf(const List& list) // a random item; throws if the list is empty
    {
        return list[RandomIndex(std::size(list))];
    }
    Vec2 InCircle();            // a random point in a circle of radius 1
    bool Percent(float chance); // true with a chance of `chance` %
    uint64_t State() const { return m_State; }

private:
    size_t RandomIndex(size_t count);
    uint32_t Next();
    uint64_t m_State = 0;
};

// Random numbers for effects and the interface. Separate from Random, so that drawing cannot change a battle.
class VisualRandom : public Random {};

}
