#include "engine/world/crowd_spacing.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int Rounds = 8;             // maximum number of times per step that agents are pushed apart
constexpr float Tolerance = 0.01f;    // tolerated overlap of two agents in metres
constexpr float SearchMargin = 0.15f; // metres; additional search distance, because pushes can bring agents closer

float PushWeight(CrowdBody::Movement movement)
{
    return movement == CrowdBody::Movement::Walking ? 1 : (movement == CrowdBody::Movement::Resting ? 0.001f : 0);
}

float PushApart(CrowdBody& a, CrowdBody& b) // returns how far they overlapped, in metres
{
    const float apart = a.Radius + b.Radius;
    Vec2 offset = a.Position - b.Position;
    if (Dot(offset, offset) >= apart * apart) return 0;
    const float distance = Length(offset);
    float first = PushWeight(a.Mode), second = PushWeight(b.Mode);
    if (first + second <= 0) return 0;
    if (first == 1 && second == 1) (a.RemainingPath < b.RemainingPath ? first : second) = 0;
    offset = distance > 1e-4f ? offset / distance : Vec2{0, 1};
    const float push = (apart - distance) / (first + second);
    a.Position += offset * (push * first);
    b.Position -= offset * (push * second);
    return apart - distance;
}

}

void CrowdSpacing::Spread()
{
    std::sort(All.begin(), All.end(), [](const CrowdBody& a, const CrowdBody& b) {
        return a.Position.X != b.Position.X ? a.Position.X < b.Position.X : a.AgentIndex < b.AgentIndex;
    });
    float widest = 0;
    for (const CrowdBody& agent : All) widest = std::max(widest, agent.Radius);

    // The agents are sorted from left to right, so each agent is only compared with its neighbours. The later rounds
    // use only the close pairs found here.
    m_Close.clear();
    m_Close.reserve(All.capacity() * 8);
    float worst = 0;
    for (size_t i = 0; i < All.size(); ++i) {
        CrowdBody& agent = All[i];
        const float end = agent.Position.X + agent.Radius + widest + SearchMargin;
        for (size_t j = i + 1; j < All.size() && All[j].Position.X < end; ++j) {
            CrowdBody& other = All[j];
            if (std::abs(agent.Position.Y - other.Position.Y) >= agent.Radius + other.Radius + SearchMargin) continue;
            m_Close.emplace_back(&agent, &other);
            worst = std::max(worst, PushApart(agent, other));
        }
    }
    for (int round = 1; round < Rounds && worst > Tolerance; ++round) {
        worst = 0;
        for (const auto& [agent, other] : m_Close) worst = std::max(worst, PushApart(*agent, *other));
    }
}

}
