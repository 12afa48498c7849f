#pragma once
#include "engine/base/math.h"

#include <cstdint>
#include <iterator>

namespace engine {

class Random {
public:
    Random() { Seed(1); }
    void Seed(uint64_t seed);
    int Int(int low, int high); // high excluded; low when they are equal
    float Float(float low, float high);
    template <class List>
    const auto& OneOf(const List& list) // an error when it is empty
    {
        return list[Place(std::size(list))];
    }
    Vec2 InCircle();            // of radius 1
    bool Percent(float chance); // 0 never, 100 always
    uint64_t State() const { return m_State; }

private:
    size_t Place(size_t count);
    uint32_t Next();
    uint64_t m_State = 0;
};

// For sparks, shakes and the interface, so that drawing cannot change a battle.
class LookRandom : public Random {};

}
