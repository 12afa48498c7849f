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

// Something that a scope ends. It belongs to whoever runs it and takes itself off the scope's list when it is over.
class Ending {
public:
    virtual void End() = 0;
    virtual void Hold(bool isHeld) {} // game time stands still for it

protected:
    Ending() = default;
    Ending(const Ending&) = delete;
    ~Ending() { Unlink(); }
    void Unlink();

private:
    Ending *m_Before = nullptr, *m_After = nullptr;
    class Scope* m_Scope = nullptr;
    friend class Scope;
};

namespace detail {

struct Subscription : Ending, Pooled {
    Subscription();
    virtual ~Subscription();
    bool IsOver() const { return m_IsOver; }
    void End() override;

    engine::Place Place;
    RunList<Subscription>* In = nullptr;

private:
    bool m_IsOver = false;
};

// The queue and the subscribers of one type of event.
struct Channel {
    RunList<Subscription> Subscriptions;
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
        if (First * 2 > Fired.size()) { // also if the queue is never empty
            Fired.erase(Fired.begin(), Fired.begin() + ptrdiff_t(First));
            First = 0;
        }
        Subscriptions.Each(
            [&](Subscription& one) { Guard(one.Place, [&] { static_cast<HandlerOf<E>&>(one).Handler(event); }); });
    }
};

}

// Queued by value; handlers run at the next delivery, in firing order, never inside this call.
template <class E>
void Fire(E event)
{
    auto& channel = The<detail::ChannelOf<E>>();
    channel.Fired.push_back(std::move(event));
    detail::Queue(channel);
}

// From any thread: runs on the game thread at the beginning of the next frame.
void Post(std::function<void()> call);

class Events {
public:
    void Deliver(); // what was fired until now
    void DeliverPosts();
    int Waiting() const { return int(m_Order.size()); }
    static int Subscriptions(); // of all types, for tests that look for leaks

private:
    std::vector<detail::Channel*> m_Order, m_Delivered;
    friend void detail::Queue(detail::Channel&);
};

}
