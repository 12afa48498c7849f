#pragma once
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
    engine::Place Place;
    bool IsOver = false;
    void End() override;
    struct Channel* Where = nullptr;
    virtual ~Subscription() = default;
};

// The queue and the subscribers of one type of event.
struct Channel {
    std::vector<Subscription*> Subscriptions;
    bool HasOver = false;
    int Delivering = 0;
    virtual ~Channel();
    virtual void DeliverNext() = 0;
    void Add(Subscription* subscription);
    void Sweep();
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
        if (First == Fired.size()) Fired.clear(), First = 0;
        ++Delivering;
        // Who subscribes in a handler hears the next event.
        for (size_t i = 0, count = Subscriptions.size(); i < count; ++i) {
            auto* subscription = static_cast<HandlerOf<E>*>(Subscriptions[i]);
            if (!subscription->IsOver) Guard(subscription->Place, [&] { subscription->Handler(event); });
        }
        --Delivering;
        Sweep();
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
