#pragma once
#include "engine/base/lists.h"
#include "engine/base/log.h"
#include "engine/base/pool.h"
#include "engine/base/services.h"

#include <deque>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

namespace engine {

// Base class of everything that a Scope ends, such as timers, routines and event handlers. Other objects own and
// destroy it; its destructor removes it from the scope's list.
class ScopeItem {
public:
    virtual void End() = 0;
    virtual void SetSuspended(bool isSuspended) {} // true: stops game time for this object; false: continues it

protected:
    ScopeItem() = default;
    ScopeItem(const ScopeItem&) = delete;
    ~ScopeItem() { Unlink(); }
    void Unlink();

private:
    ScopeItem *m_Previous = nullptr, *m_Next = nullptr;
    class Scope* m_Scope = nullptr;
    friend class Scope;
};

namespace detail {

struct Subscription : ScopeItem, Pooled {
    Subscription();
    virtual ~Subscription();
    bool IsOver() const { return m_IsOver; }
    void End() override;

    engine::SourceLocation Caller;
    OwnedList<Subscription>* List = nullptr;

private:
    bool m_IsOver = false;
};

// The queue and the handlers of one type of event.
struct Channel {
    OwnedList<Subscription> Subscriptions;
    virtual ~Channel() = default;
    virtual void DeliverNext() = 0;
};

void Queue(Channel& channel);

template <class E>
struct HandlerOf : Subscription {
    std::function<void(const E&)> Handler;
};

template <class E>
struct ChannelOf : Channel {
    std::vector<E> Fired;
    size_t First = 0;

    void DeliverNext() override
    {
        const E event = std::move(Fired[First++]);
        if (First * 2 > Fired.size()) { // erase delivered events, even if the queue never gets empty
            Fired.erase(Fired.begin(), Fired.begin() + ptrdiff_t(First));
            First = 0;
        }
        Subscriptions.ForEach([&](Subscription& subscription) {
            TryCall(subscription.Caller, [&] { static_cast<HandlerOf<E>&>(subscription).Handler(event); });
        });
    }
};

}

// Queues a copy of the event. The next Events::Deliver calls its handlers, in the order in which events were fired,
// never inside this call.
template <class E>
void Fire(E event)
{
    auto& channel = The<detail::ChannelOf<E>>();
    channel.Fired.push_back(std::move(event));
    detail::Queue(channel);
}

// Runs `call` on the game thread at the beginning of the next frame. Can be called from any thread.
void RunOnGameThread(std::function<void()> call);

class Events {
public:
    void Deliver(); // calls the handlers of all events fired before this call
    void RunGameThreadCalls();
    static int HandlerCount(); // handlers of all event types; tests detect leaks with it

private:
    std::vector<detail::Channel*> m_Queue, m_Delivering;
    friend void detail::Queue(detail::Channel&);
};

}
