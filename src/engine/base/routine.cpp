/*
 * Runs coroutines as a part of the game loop. A co_await stores in the RoutineRun what it waits
 * for; Step, Frame and EndFrame go through the runs and resume the innermost routine of those that
 * are due. A run that finishes, fails or is stopped goes through End, which takes it out of the
 * list and makes references to it null.
 */
#include "engine/base/routine.h"

#include "engine/base/clock.h"

namespace engine {

Routine::promise_type::TimeAwaiter Routine::promise_type::Sleep(RoutineRun::Wait wait, float seconds)
{
    const Clock& clock = The<Clock>();
    Run->m_Wait = wait;
    // Written so that NaN becomes 0 too.
    Run->m_Remaining = seconds > 0 ? seconds : 0;
    Run->m_Since = wait == RoutineRun::Wait::Step ? clock.StepCount() : clock.FrameCount();
    return {};
}

void Routine::promise_type::SleepUntil(bool (*isReady)(const void*), const void* awaited)
{
    Run->m_Wait = RoutineRun::Wait::Ready;
    Run->m_IsReady = isReady;
    Run->m_Awaited = awaited;
}

RoutineRun::~RoutineRun() = default;

void RoutineRun::Start()
{
    if (TryCall(m_Caller, [&] { m_Root = Make(); })) {
        m_Innermost = m_Root.m_Handle;
        // The coroutine is created suspended, so Run is set before its first co_await needs it.
        m_Innermost.promise().Run = this;
        Resume();
    } else {
        End();
    }
}

void RoutineRun::Resume()
{
    // Cleared before resuming, because the coroutine sets its next wait while it runs.
    m_Wait = Wait::None;
    m_IsExecuting = true;
    m_Innermost.resume();
    m_IsExecuting = false;
    if (m_Root.m_Handle.done()) {
        if (const std::exception_ptr error = m_Root.m_Handle.promise().Error)
            TryCall(m_Caller, [&] { std::rethrow_exception(error); });
        End();
    }
    // If the routine ended its own run, End left the coroutine alone, since a running one must not
    // be destroyed. Now it is suspended and can go.
    if (m_IsOver) m_Root = Routine(nullptr);
}

void RoutineRun::End()
{
    if (m_IsOver) return;
    m_IsOver = true;
    Unlink();
    EndLife();
    if (!m_IsExecuting) m_Root = Routine(nullptr); // destroys the routine's locals immediately
}

Routines::~Routines()
{
    while (Count() > 0) m_Runs.ForEach([](RoutineRun& run) { run.End(); }); // repeat: destructors may start routines
}

template <class F>
void Routines::Resume(F isDue)
{
    m_Runs.ForEach([&](RoutineRun& run) {
        // A coroutine that is running must not be resumed again.
        if (!run.m_IsExecuting && isDue(run)) run.Resume();
    });
}

void Routines::Step()
{
    const Clock& clock = The<Clock>();
    Resume([&](RoutineRun& run) {
        // A wait that began in this step does not count the step's time. With steps of 0.5 s,
        // Seconds{1} begun in step 10 has 0.5 left in step 11 and continues in step 12.
        if (run.m_Wait != RoutineRun::Wait::Step || run.m_IsSuspended || run.m_Since == clock.StepCount())
            return false;
        run.m_Remaining -= clock.Elapsed();
        return run.m_Remaining <= Clock::TimeTolerance;
    });
}

void Routines::Frame()
{
    const Clock& clock = The<Clock>();
    Resume([&](RoutineRun& run) {
        // Asked in every frame, also while the run is suspended, because suspension stops only
        // waits in game time.
        if (run.m_Wait == RoutineRun::Wait::Ready) return run.m_IsReady(run.m_Awaited);
        if (run.m_Wait != RoutineRun::Wait::Frame || run.m_Since == clock.FrameCount()) return false;
        run.m_Remaining -= clock.RealElapsed();
        return run.m_Remaining <= Clock::TimeTolerance;
    });
}

void Routines::EndFrame()
{
    Resume([](RoutineRun& run) { return run.m_Wait == RoutineRun::Wait::Drawn; });
}

}
