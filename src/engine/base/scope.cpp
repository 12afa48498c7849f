/*
 * Keeps a linked list of everything started in a scope, so that ending it can walk from the newest
 * item to the oldest. A nested scope is itself an item of its outer scope through m_Link, which
 * passes ending and suspending inwards. Subscriptions, routines and timers are owned by lists
 * elsewhere, and the scope holds only links to them.
 */
#include "engine/base/scope.h"

namespace engine {

// An item without m_Next is the newest, so the scope's m_Newest moves back to the one before it. A
// null m_Scope marks an item in no scope, which makes a second call do nothing.
void ScopeItem::Unlink()
{
    if (!m_Scope) return;
    if (m_Next)
        m_Next->m_Previous = m_Previous;
    else
        m_Scope->m_Newest = m_Previous;
    if (m_Previous) m_Previous->m_Next = m_Next;
    m_Previous = m_Next = nullptr;
    m_Scope = nullptr;
}

Scope::Scope(Scope& outer) : m_Outer(&outer)
{
    m_Link.Inner = this;
    // A scope created inside an ended one starts closed and is not linked.
    m_IsOpen = outer.IsOpen();
    if (m_IsOpen) outer.Add(m_Link);
}

void Scope::Add(ScopeItem& item)
{
    item.m_Scope = this;
    item.m_Previous = m_Newest;
    if (m_Newest) m_Newest->m_Next = &item;
    m_Newest = &item;
    if (m_IsSuspended) item.SetSuspended(true);
}

void Scope::SetSuspended(bool isSuspended)
{
    if (std::exchange(m_IsSuspended, isSuspended) == isSuspended) return;
    for (ScopeItem* item = m_Newest; item; item = item->m_Previous) item->SetSuspended(isSuspended);
}

Scope::~Scope()
{
    End();
    if (m_WasDestroyed) *m_WasDestroyed = true;
}

void Scope::End()
{
    // Closed before the loop, so that an item's End cannot start timers or handlers here while the
    // list is being emptied.
    m_IsOpen = false;
    m_Link.Unlink();
    bool wasDestroyed = false; // set if an item destroys this scope, whose destructor then ends all other items
    // End can run again inside an item's End. The destructor sets only the innermost flag, and
    // each call then passes it to the call around it.
    bool* const outer = std::exchange(m_WasDestroyed, &wasDestroyed);
    while (!wasDestroyed && m_Newest) {
        ScopeItem& newest = *m_Newest;
        // Unlinked first because End may delete the item; the loop then reads m_Newest again.
        // Items added as A, B, C end as C, B, A.
        newest.Unlink();
        newest.End();
    }
    // After destruction only local variables may be used, so m_WasDestroyed is restored only if
    // the scope still exists.
    if (!wasDestroyed)
        m_WasDestroyed = outer;
    else if (outer)
        *outer = true;
}

void Scope::Begin()
{
    End();
    // Cleared before linking, because Add suspends this scope again if the outer one is suspended.
    m_IsSuspended = false;
    m_IsOpen = !m_Outer || m_Outer->IsOpen();
    if (m_Outer && m_IsOpen) m_Outer->Add(m_Link);
}

void Scope::AtEnd(PooledCall undo)
{
    struct Undo final : ScopeItem, Pooled {
        PooledCall Call;
        void End() override
        {
            TryCall("the end of a scope", Call);
            delete this;
        }
    };
    // In an ended scope `undo` is dropped without being called. Otherwise the Undo object owns
    // itself and is deleted by its own End.
    if (!m_IsOpen) return;
    auto* ending = new Undo;
    ending->Call = std::move(undo);
    Add(*ending);
}

void Scope::Subscribe(std::unique_ptr<detail::Subscription> subscription, OwnedList<detail::Subscription>& list,
                      const SourceLocation& caller)
{
    subscription->Caller = caller;
    subscription->List = &list;
    Add(*subscription);
    list.Add(std::move(subscription));
}

struct Callbacks::Callback final : detail::Subscription {
    std::function<void()> Call;
};

void Callbacks::Add(Scope& scope, std::function<void()> call, const SourceLocation& caller)
{
    if (!scope.IsOpen()) return;
    auto callback = std::make_unique<Callback>();
    callback->Call = std::move(call);
    scope.Subscribe(std::move(callback), m_All, caller);
}

void Callbacks::Call()
{
    m_All.ForEach([](detail::Subscription& subscription) {
        TryCall(subscription.Caller, static_cast<Callback&>(subscription).Call);
    });
}

void Scope::Start(RoutineRun* run, const SourceLocation& caller)
{
    run->m_Caller = caller;
    // Linked and owned before Start, so that the scope can already end the run while it starts.
    Add(*run);
    The<Routines>().m_Runs.Add(std::unique_ptr<RoutineRun>(run));
    run->Start();
}

Ref<GameTimer> Scope::Timer(const SourceLocation& caller)
{
    if (!m_IsOpen) return {};
    auto* timer = new GameTimer;
    timer->m_Caller = caller;
    The<Timers>().m_Timers.Add(std::unique_ptr<GameTimer>(timer));
    Add(*timer);
    return timer;
}

Ref<GameTimer> Scope::After(float seconds, PooledCall then, Time time, const SourceLocation& caller)
{
    const Ref<GameTimer> timer = Timer(caller);
    if (!timer) return {};
    // GameTimer::Start takes a TotalTime of 0 as not set and computes it from the interval, so
    // zero or negative seconds become a tiny positive time.
    timer->TotalTime = std::max(seconds, 1e-6f);
    timer->IsUseRealDeltaTime = time == Time::Real;
    timer->m_Then = std::move(then);
    timer->OnCompleteAction = [](GameTimer& ended) { ended.m_Then(); };
    timer->Start();
    return timer;
}

Ref<GameTimer> Scope::Every(float seconds, PooledCall then, Time time, const SourceLocation& caller)
{
    const Ref<GameTimer> timer = Timer(caller);
    if (!timer) return {};
    // GameTimer::Update skips intervals that are not positive. With the tiny minimum, `then` still
    // runs at most once per update.
    timer->IntervalTime = std::max(seconds, 1e-6f);
    timer->Times = -1;
    timer->IsUseRealDeltaTime = time == Time::Real;
    timer->m_Then = std::move(then);
    timer->OnIntervalAction = [](GameTimer& due) { due.m_Then(); };
    timer->Start();
    return timer;
}

}
