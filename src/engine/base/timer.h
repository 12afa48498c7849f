#pragma once
#include "engine/base/events.h"
#include "engine/base/ref.h"

namespace engine {

enum class Time { Game, Real }; // Game: updated in steps, stops in a pause; Real: updated in frames, never stops

// A timer with all options, for cases that Scope::After and Scope::Every do not cover. Set its fields, then call
// Start.
class GameTimer : public RefTarget, public ScopeItem, public Pooled {
public:
    using Action = std::function<void(GameTimer&)>;
    virtual ~GameTimer() = default;

    Action OnStartAction, OnDelayAction, OnUpdateAction, OnIntervalAction, OnCompleteAction;
    float TotalTime = 0; // Start calculates one of TotalTime, IntervalTime and Times from the others
    float IntervalTime = 0;
    int Times = 0; // number of intervals; −1: the timer never ends
    float TimeSpeed = 1;
    float DelayTime = 0;
    bool IsUseRealDeltaTime = false;

    void Start(); // calls OnStartAction; throws if the timer is running
    void Restart();
    void Pause() { m_IsRunning = false; }
    void Resume() { m_IsRunning = true; }
    void Destroy() { End(); }
    void End() override;
    void SetSuspended(bool isSuspended) override { m_IsSuspended = isSuspended; }

    bool IsOver() const { return m_IsOver; }
    bool IsStarted() const { return m_IsStarted; }
    bool IsRunning() const { return m_IsRunning; }
    float PassedTime() const { return float(m_PassedTime); }
    int PassedIntervalCount() const { return m_PassedIntervalCount; }

private:
    void Update(float elapsed);
    void Call(const Action& action);

    double m_PassedTime = 0; // double, because a float would stop growing after some days
    float m_DelayPassedTime = 0, m_IntervalPassedTime = 0;
    int m_PassedIntervalCount = 0;
    bool m_IsRunning = false, m_IsStarted = false, m_IsDelaying = false, m_IsOver = false;
    bool m_IsSuspended = false;
    engine::SourceLocation m_Caller;
    PooledCall m_Then; // callback of Scope::After and Scope::Every

    friend class Timers;
    friend class Scope;
};

class Timers {
public:
    void Step() { Update(false); }
    void Frame() { Update(true); }
    int Count() const { return m_Timers.Count(); }

private:
    void Update(bool isRealTime);
    OwnedList<GameTimer> m_Timers;
    friend class Scope;
};

}
