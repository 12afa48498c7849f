/*
 * Makes a repeatable sequence: the same seed and the same calls in the same order give the same
 * results. The other methods draw from Next, which advances the single state, so an added or
 * dropped call changes all later numbers.
 */
#include "engine/base/random.h"

#include "engine/base/text.h"

namespace engine {

void Random::Seed(uint64_t seed)
{
    m_State = seed * 0x9E3779B97F4A7C15u + 0xD1B54A32D192ED03u;
    Next();
}

// A linear congruential generator whose state is mixed to 32 random bits.
uint32_t Random::Next()
{
    m_State = m_State * 6364136223846793005u + 1442695040888963407u;
    const uint64_t x = (m_State ^ (m_State >> 32)) * 0xD6E8FEB86659FD93u;
    return uint32_t(x >> 32);
}

int Random::Int(int low, int high)
{
    // Returns without advancing the state.
    if (high <= low) return low;
    const uint64_t count = uint64_t(int64_t(high) - low);
    // Scales 32 random bits to the range. For Int(1, 7) count is 6; if Next() gives 2^31, the
    // product shifted by 32 is 3 and the result 4.
    return int(low + int64_t(count * Next() >> 32));
}

size_t Random::RandomIndex(size_t count)
{
    if (count == 0) Fail("a random item of an empty list was requested");
    return size_t(Int(0, int(count)));
}

float Random::Float(float low, float high) { return low + (high - low) * (float(Next() >> 8) * (1.f / (1 << 24))); }

Vec2 Random::InCircle()
{
    // The square root spreads points evenly over the area; without it they would crowd at the
    // centre.
    const float angle = Float(0, 2 * Pi), radius = std::sqrt(Float(0, 1));
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}

bool Random::Percent(float chance) { return Float(0, 100) < chance; }

}
