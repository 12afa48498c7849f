#pragma once
#include "engine/base/events.h"
#include "engine/base/routine.h"
#include "engine/base/timer.h"

namespace engine {

// Ends everything started in it, newest first. Ending twice is harmless; an ended scope starts nothing. A handler,
// timer or routine that ends its own scope finishes its current call. The ended objects may destroy the scope.
class Scope {
public:
    Scope() = default;
    explicit Scope(Scope& outer); // also ends when `outer` ends
    Scope(const Scope&) = delete;
    ~Scope();

    template <class E, class F>
    void On(F handler, const SourceLocation& caller = SourceLocation::current()); // handler: void(const E&) or void()
    // routine: a lambda that returns a Routine
    template <class F>
    Ref<RoutineRun> Run(F routine, const SourceLocation& caller = SourceLocation::current());
    Ref<GameTimer> After(float seconds, PooledCall then, Time time = Time::Game,
                         const SourceLocation& caller = SourceLocation::current());
    Ref<GameTimer> Every(float seconds, PooledCall then, Time time = Time::Game,
                         const SourceLocation& caller = SourceLocation::current());
    // the caller starts it; null: the scope has ended
    Ref<GameTimer> Timer(const SourceLocation& caller = SourceLocation::current());
    template <class L, class F>
    void When(const L& loading, F then, const SourceLocation& caller = SourceLocation::current());
    void AtEnd(PooledCall undo);

    // True: stops timers, routines and tweens in game time, including those started later. False: continues them.
    // Events still arrive.
    void SetSuspended(bool isSuspended);

    void End();
    void Begin(); // only for the owner: ends everything and opens the scope again
    bool IsOpen() const { return m_IsOpen; }
    void Add(ScopeItem& item); // for new classes derived from ScopeItem; the scope must be open

private:
    struct Link final : ScopeItem {
        Scope* Inner = nullptr;
        void End() override { Inner->End(); }
        void SetSuspended(bool isSuspended) override { Inner->SetSuspended(isSuspended); }
        using ScopeItem::Unlink;
    };
    void Start(RoutineRun* run, const SourceLocation& caller);
    void Subscribe(std::unique_ptr<detail::Subscription> subscription, OwnedList<detail::Subscription>& list,
                   const SourceLocation& caller);

    ScopeItem* m_Newest = nullptr;
    Scope* m_Outer = nullptr;
    Link m_Link;
    bool m_IsOpen = true, m_IsSuspended = false;
    bool* m_WasDestroyed = nullptr; // local variable of End, set by the destructor; null: End is not running
    friend class ScopeItem;
    friend class Callbacks;
};

// Functions that Call runs immediately, for cases where an event would be too late. Each one is removed when its
// scope ends.
class Callbacks {
public:
    void Add(Scope& scope, std::function<void()> call, const SourceLocation& caller = SourceLocation::current());
    void Call();

private:
    struct Callback;
    OwnedList<detail::Subscription> m_All;
};

template <class E, class F>
void Scope::On(F handler, const SourceLocation& caller)
{
    if (!m_IsOpen) return;
    auto subscription = std::make_unique<detail::HandlerOf<E>>();
    if constexpr (std::is_invocable_v<F&, const E&>)
        subscription->Handler = std::move(handler);
    else
        subscription->Handler = [handler = std::move(handler)](const E&) mutable { handler(); };
    Subscribe(std::move(subscription), The<detail::ChannelOf<E>>().Subscriptions, caller);
}

template <class F>
Ref<RoutineRun> Scope::Run(F routine, const SourceLocation& caller)
{
    if (!m_IsOpen) return {};
    auto* run = new detail::RunOf<F>(std::move(routine));
    const Ref<RoutineRun> started(run);
    Start(run, caller);
    return started;
}

template <class L, class F>
void Scope::When(const L& loading, F then, const SourceLocation& caller)
{
    Run(
        [loading, then = std::move(then)]() mutable -> Routine {
            co_await Loading(loading);
            if constexpr (std::is_invocable_v<F&, const L&>)
                then(loading);
            else
                then();
        },
        caller);
}

}
