#include "engine/base/clock.h"

#include "engine/base/scope.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Returns the seconds that a frame adds to real and game time: at most 0.1, and a whole number of steps if the
// difference is less than 2 ms. Without this rounding, some frames of a 59.94 Hz screen would have no step and others
// two, and walking would stutter.
float RoundedFrameTime(float seconds)
{
    const float steps = std::round(seconds / Clock::StepSeconds) * Clock::StepSeconds;
    if (steps > 0 && std::abs(steps - seconds) < 0.002f) seconds = steps;
    return std::min(seconds, 0.1f);
}

}

void Clock::SetSpeed(float playerSpeed) { m_PlayerSpeed = std::clamp(playerSpeed, 0.f, 100.f); }

float Clock::Speed() const { return m_PlayerSpeed * (m_Factors.empty() ? 1 : m_Factors.back().Value); }

void Clock::Slow(Scope& scope, float factor)
{
    if (!scope.IsOpen()) return;
    const int id = ++m_LastFactor;
    m_Factors.push_back({id, std::max(factor, 0.01f)});
    scope.AtEnd([this, id] { std::erase_if(m_Factors, [id](const Factor& f) { return f.Id == id; }); });
}

void Clock::BeginFrame(float realSeconds)
{
    m_WallElapsed = std::max(realSeconds, 0.f);
    m_Wall += m_WallElapsed;
    m_FrameReal = m_RealElapsed = RoundedFrameTime(m_WallElapsed);
    m_Real += m_FrameReal;
    ++m_Frames;
    m_Elapsed = m_IsPaused ? 0 : m_FrameReal * Speed();
    m_DueSeconds += m_Elapsed;
}

bool Clock::NextStep()
{
    if (!IsStepDue()) return false;
    m_DueSeconds = std::max(0.0, m_DueSeconds - 1 / 60.0);
    ++m_Steps;
    m_Elapsed = StepSeconds;
    m_RealElapsed = Speed() > 0 ? StepSeconds / Speed() : 0;
    return true;
}

void Clock::EndSteps()
{
    if (m_IsPaused) m_DueSeconds = 0; // a step began a pause: discard the frame's other steps
    m_RealElapsed = m_FrameReal;
    m_Elapsed = m_IsPaused ? 0 : m_FrameReal * Speed();
}

}
