#pragma once
#include "engine/base/events.h"
#include "engine/base/loading.h"
#include "engine/base/ref.h"

#include <coroutine>
#include <exception>

namespace engine {

// For `co_await` in a routine: NextStep and Seconds wait in game time, which stops during a pause.
struct NextStep {};
struct Seconds {
    float Count; // seconds to wait; 0, negative or NaN: waits until the next step
};
// For `co_await` in a routine: NextFrame and RealSeconds wait in real time, which continues during a pause.
struct NextFrame {};
struct RealSeconds {
    float Count;
};
struct EndOfFrame {}; // for `co_await`: waits until the frame is drawn

class RoutineRun;

// A coroutine for work that lasts several steps or frames. When it is started, it runs to its first `co_await`
// (Seconds, NextFrame …). Pass parameters by value; create braced lists before the line with `co_await`.
class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : m_Handle(std::exchange(other.m_Handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(m_Handle, other.m_Handle);
        return *this;
    }
    ~Routine()
    {
        if (m_Handle) m_Handle.destroy();
    }

private:
    explicit Routine(Handle handle) : m_Handle(handle) {}
    Handle m_Handle;
    friend class RoutineRun;
    friend struct promise_type;
};

// A started routine, including the routines that it awaits.
class RoutineRun : public RefTarget, public ScopeItem, public Pooled {
public:
    void Stop() { End(); } // destroys the routine's locals; if the routine itself calls it, at its next wait
    // true: stops game time for the routine
    void SetSuspended(bool isSuspended) override { m_IsSuspended = isSuspended; }
    bool IsSuspended() const { return m_IsSuspended; }
    bool IsOver() const { return m_IsOver; }
    void End() override;

    virtual ~RoutineRun();

protected:
    virtual Routine Make() = 0;

private:
    enum class Wait : uint8_t { None, Step, Frame, Drawn, Ready };
    void Start();
    void Resume();
    bool IsReady() const;

    Routine m_Root{nullptr};
    Routine::Handle m_Innermost;
    Wait m_Wait = Wait::None;
    float m_Remaining = 0;
    int64_t m_Since = 0; // the step or frame in which the wait began
    bool (*m_IsReady)(const void*) = nullptr;
    const void* m_Awaited = nullptr;
    bool m_IsSuspended = false, m_IsExecuting = false, m_IsOver = false;
    engine::SourceLocation m_Caller;

    friend class Routines;
    friend struct Routine::promise_type;
    friend class Scope;
};

namespace detail {
template <class F>
struct RunOf final : RoutineRun {
    explicit RunOf(F f) : Call(std::move(f)) {}
    Routine Make() override { return Call(); }
    F Call; // stored, so that its captures exist as long as the routine
};
}

// All started routines, in the order of their start.
class Routines {
public:
    ~Routines();
    void Step();     // continues routines that wait for NextStep or Seconds
    void Frame();    // continues routines that wait for NextFrame, RealSeconds, a Loading or a LoadGate
    void EndFrame(); // continues routines that wait for EndOfFrame
    int Count() const { return m_Runs.Count(); }

private:
    template <class F>
    void Resume(F isDue);
    OwnedList<RoutineRun> m_Runs;
    friend class Scope;
};

struct Routine::promise_type : Pooled {
    promise_type() {} // without it g++ 12 initialises the promise from the routine's arguments

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { Error = std::current_exception(); }

    struct OuterAwaiter { // resumes the routine that awaits this one
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) noexcept
        {
            promise_type& promise = ended.promise();
            if (!promise.Outer) return std::noop_coroutine();
            promise.Run->m_Innermost = promise.Outer;
            return promise.Outer;
        }
        void await_resume() noexcept {}
    };
    OuterAwaiter final_suspend() noexcept { return {}; }

    struct TimeAwaiter {
        bool await_ready() const { return false; }
        void await_suspend(Handle) const {}
        void await_resume() const {}
    };
    TimeAwaiter await_transform(NextStep) { return Sleep(RoutineRun::Wait::Step, 0); }
    TimeAwaiter await_transform(Seconds wait) { return Sleep(RoutineRun::Wait::Step, wait.Count); }
    TimeAwaiter await_transform(NextFrame) { return Sleep(RoutineRun::Wait::Frame, 0); }
    TimeAwaiter await_transform(RealSeconds wait) { return Sleep(RoutineRun::Wait::Frame, wait.Count); }
    TimeAwaiter await_transform(EndOfFrame) { return Sleep(RoutineRun::Wait::Drawn, 0); }

    // Waits for a Loading. `co_await` returns its Result() if it has one, otherwise the Loading.
    template <class L>
    struct LoadingAwaiter {
        L Awaited;
        promise_type& Promise;
        bool await_ready() const { return false; }
        void await_suspend(Handle)
        {
            Promise.SleepUntil([](const void* loading) { return static_cast<const L*>(loading)->IsDone(); },
                               &Awaited);
        }
        decltype(auto) await_resume() const
        {
            if constexpr (requires { Awaited.Result(); })
                return Awaited.Result();
            else
                return Awaited;
        }
    };
    template <class L>
    requires std::is_base_of_v<Loading, L> LoadingAwaiter<L> await_transform(L loading)
    {
        return {std::move(loading), *this};
    }

    struct GateAwaiter {
        const LoadGate& Gate;
        promise_type& Promise;
        bool await_ready() const { return Gate.IsOpen(); }
        void await_suspend(Handle)
        {
            Promise.SleepUntil([](const void* gate) { return static_cast<const LoadGate*>(gate)->IsOpen(); }, &Gate);
        }
        void await_resume() const {}
    };
    GateAwaiter await_transform(const LoadGate& gate) { return {gate, *this}; }

    struct RoutineAwaiter {
        Routine Awaited;
        bool await_ready() const { return false; }
        std::coroutine_handle<> await_suspend(Handle outer)
        {
            promise_type& inner = Awaited.m_Handle.promise();
            inner.Outer = outer;
            inner.Run = outer.promise().Run;
            inner.Run->m_Innermost = Awaited.m_Handle;
            return Awaited.m_Handle;
        }
        void await_resume() const
        {
            if (Awaited.m_Handle.promise().Error) std::rethrow_exception(Awaited.m_Handle.promise().Error);
        }
    };
    RoutineAwaiter await_transform(Routine inner) { return {std::move(inner)}; }

    RoutineRun* Run = nullptr;
    Handle Outer;
    std::exception_ptr Error;

private:
    TimeAwaiter Sleep(RoutineRun::Wait wait, float seconds);
    void SleepUntil(bool (*isReady)(const void*), const void* awaited);
};

}
