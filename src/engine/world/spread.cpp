#include "engine/world/spread.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int Rounds = 8;             // maximum number of times per step that agents are pushed apart
constexpr float Tolerance = 0.01f;    // tolerated overlap of two agents in metres
constexpr float SearchMargin = 0.15f; // metres; additional search distance, because pushes can bring agents closer

float PushWeight(CrowdBody::Way does)
{
    return does == CrowdBody::Way::Walking ? 1 : (does == CrowdBody::Way::Resting ? 0.001f : 0);
}

float PushApart(CrowdBody& a, CrowdBody& b) // returns how far they overlapped, in metres
{
    const float apart = a.Radius + b.Radius;
    Vec2 way = a.Place - b.Place;
    if (Dot(way, way) >= apart * apart) return 0;
    const float distance = Length(way);
    float first = PushWeight(a.Does), second = PushWeight(b.Does);
    if (first + second <= 0) return 0;
    if (first == 1 && second == 1) (a.PathLeft < b.PathLeft ? first : second) = 0;
    way = distance > 1e-4f ? way / distance : Vec2{0, 1};
    const float push = (apart - distance) / (first + second);
    a.Place += way * (push * first);
    b.Place -= way * (push * second);
    return apart - distance;
}

}

void CrowdSpacing::Spread()
{
    std::sort(All.begin(), All.end(), [](const CrowdBody& a, const CrowdBody& b) {
        return a.Place.X != b.Place.X ? a.Place.X < b.Place.X : a.Figure < b.Figure;
    });
    float widest = 0;
    for (const CrowdBody& one : All) widest = std::max(widest, one.Radius);

    // The agents are sorted from left to right, so each agent is only compared with its neighbours. The later rounds
    // use only the close pairs found here.
    m_Close.clear();
    m_Close.reserve(All.capacity() * 8);
    float worst = 0;
    for (size_t i = 0; i < All.size(); ++i) {
        CrowdBody& one = All[i];
        const float end = one.Place.X + one.Radius + widest + SearchMargin;
        for (size_t j = i + 1; j < All.size() && All[j].Place.X < end; ++j) {
            CrowdBody& other = All[j];
            if (std::abs(one.Place.Y - other.Place.Y) >= one.Radius + other.Radius + SearchMargin) continue;
            m_Close.emplace_back(&one, &other);
            worst = std::max(worst, PushApart(one, other));
        }
    }
    for (int round = 1; round < Rounds && worst > Tolerance; ++round) {
        worst = 0;
        for (const auto& [one, other] : m_Close) worst = std::max(worst, PushApart(*one, *other));
    }
}

}
