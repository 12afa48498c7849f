/*
 * Advances timers by game time or real time, and runs their actions when a delay, an interval or
 * the total time has passed. An action may end its own timer, so Update checks m_IsOver before it
 * continues, and Call runs nothing once it is set.
 */
#include "engine/base/timer.h"

#include "engine/base/clock.h"

#include <cmath>

namespace engine {

void GameTimer::Start()
{
    if (m_IsStarted) Fail("GameTimer is already running! Can't start again.");
    m_IsRunning = m_IsStarted = true;
    m_PassedTime = m_DelayPassedTime = m_IntervalPassedTime = 0;
    m_PassedIntervalCount = 0;
    m_IsDelaying = DelayTime > 0;
    if (TimeSpeed == 0) TimeSpeed = 1;
    // Derives whichever value was left at 0 from the other two: an interval of 0.5 with 4 times
    // gives a total of 2. The tolerance below keeps a quotient just under 4 from being cut to 3.
    if (TotalTime == 0) TotalTime = IntervalTime * float(Times);
    if (Times == 0 && IntervalTime != 0) Times = int(TotalTime / IntervalTime + Clock::TimeTolerance);
    if (IntervalTime == 0 && Times != 0) IntervalTime = TotalTime / float(Times);
    Call(OnStartAction);
}

void GameTimer::Restart()
{
    m_IsStarted = false;
    Start();
}

void GameTimer::End()
{
    m_IsOver = true;
    m_IsRunning = m_IsStarted = false;
    // A timer that completes by itself leaves its scope here. If the scope is ending it, it is
    // already unlinked and this does nothing.
    Unlink();
    EndLife();
}

void GameTimer::Call(const Action& action)
{
    if (action && !m_IsOver) TryCall(m_Caller, [&] { action(*this); });
}

void GameTimer::Update(float elapsed)
{
    if (!m_IsStarted || !m_IsRunning) return;
    elapsed *= TimeSpeed;
    if (m_IsDelaying) {
        m_DelayPassedTime += elapsed;
        if (m_DelayPassedTime < DelayTime - Clock::TimeTolerance) return;
        m_IsDelaying = false;
        Call(OnDelayAction);
    }
    Call(OnUpdateAction);
    if (m_IsOver) return;
    if (IntervalTime > 0) {
        m_IntervalPassedTime += elapsed;
        if (m_IntervalPassedTime >= IntervalTime - Clock::TimeTolerance) {
            m_IntervalPassedTime = 0; // discards the time by which the interval was exceeded
            ++m_PassedIntervalCount;
            if (Times == -1 || m_PassedIntervalCount <= Times) Call(OnIntervalAction);
            if (m_IsOver) return;
        }
    }
    m_PassedTime += elapsed;
    // With Times at -1 the timer repeats until something ends it, whatever TotalTime holds.
    if (Times == -1 || m_PassedTime < TotalTime - Clock::TimeTolerance) return;
    Call(OnCompleteAction);
    End();
}

void Timers::Update(bool isRealTime)
{
    const float elapsed = isRealTime ? The<Clock>().RealElapsed() : The<Clock>().Elapsed();
    m_Timers.ForEach([&](GameTimer& timer) {
        // Suspension stops only timers in game time; those in real time continue.
        if (timer.IsUseRealDeltaTime == isRealTime && (isRealTime || !timer.m_IsSuspended)) timer.Update(elapsed);
    });
}

}
