#include "engine/world/spread.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int Rounds = 8;       // at most
constexpr float Enough = 0.01f; // metres in each other that nobody sees
constexpr float Reserve = 0.3f; // pushes of one step that may bring others within reach

float Yields(Standing::Way does)
{
    return does == Standing::Way::Walking ? 1 : (does == Standing::Way::Resting ? 0.001f : 0);
}

float Part(Standing& a, Standing& b) // gives how far they stood in each other
{
    const float apart = a.Radius + b.Radius;
    Vec2 way = a.Place - b.Place;
    const float distance = Length(way);
    float first = Yields(a.Does), second = Yields(b.Does);
    if (distance >= apart || first + second <= 0) return 0;
    if (first == 1 && second == 1) (a.Left < b.Left ? first : second) = 0.6f;
    way = distance > 1e-4f ? way / distance : Vec2{0, 1};
    const float push = (apart - distance) / (first + second);
    a.Place += way * (push * first);
    b.Place -= way * (push * second);
    return apart - distance;
}

}

void Spread(std::vector<Standing>& all)
{
    // From left to right, each looks only at those within reach.
    std::sort(all.begin(), all.end(), [](const Standing& a, const Standing& b) {
        return a.Place.X != b.Place.X ? a.Place.X < b.Place.X : a.Figure < b.Figure;
    });
    float widest = 0;
    for (const Standing& one : all) widest = std::max(widest, one.Radius);
    float worst = 1;
    for (int round = 0; round < Rounds && worst > Enough; ++round) {
        worst = 0;
        for (size_t i = 0; i < all.size(); ++i) {
            const float end = all[i].Place.X + all[i].Radius + widest + Reserve;
            for (size_t j = i + 1; j < all.size() && all[j].Place.X < end; ++j)
                worst = std::max(worst, Part(all[i], all[j]));
        }
    }
}

}
