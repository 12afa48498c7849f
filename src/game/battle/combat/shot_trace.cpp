#include "game/battle/combat/shot_trace.h"

#include "engine/draw/renderer.h"
#include "engine/world/world.h"
#include "game/core/engine_names.h"

namespace game {

namespace {

constexpr float TraceSeconds = 0.12f; // seconds that a trace is visible

// Draws the traces of all shots. One object for all, because hundreds of shots can end within a second.
class ShotTraces : public engine::Line {
public:
    struct Trace {
        Vec3 From, To;
        engine::Color Color;
        float Width = 0;
        float Remaining = 1; // remaining share of the trace's time, from 1 down to 0
    };
    engine::PooledVector<Trace> Traces;

    void OnStep(float elapsed) override
    {
        for (Trace& trace : Traces) trace.Remaining -= elapsed / TraceSeconds;
        std::erase_if(Traces, [](const Trace& trace) { return trace.Remaining <= 0; });
    }
    void AddToDrawList(engine::DrawList& list) override
    {
        for (const Trace& trace : Traces) {
            // the trace stays bright at first, then fades quickly
            const float glow = trace.Remaining * (2 - trace.Remaining);
            engine::Color near = trace.Color, far = near;
            near.A *= 0.4f * glow;
            far.A *= glow;
            SetPoints(std::array{trace.From, trace.To});
            SetColors(near, far);
            SetWidth(trace.Width * 0.4f, trace.Width * glow);
            Line::AddToDrawList(list);
        }
    }
};

}

void ShotTrace::Show(Vec3 from, Vec3 to) const
{
    auto& world = The<engine::World>();
    auto* traces = world.First<ShotTraces>();
    if (!traces) traces = &world.Make("shot traces").Add<ShotTraces>();
    traces->Traces.push_back({from, to, m_Color, m_Width});
}

}
