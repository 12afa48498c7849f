#include "engine/base/events.h"

#include <mutex>

namespace engine {

namespace {
// Other threads may answer when the run's services are gone, so their queue stands outside of them.
struct Posts {
    std::mutex Lock;
    std::vector<std::function<void()>> Calls;
};

Posts& ThePosts()
{
    static Posts& posts = *new Posts;
    return posts;
}

int SubscriptionCount = 0;
}

void detail::Queue(Channel& channel) { The<Events>().m_Order.push_back(&channel); }

void Post(std::function<void()> call)
{
    const std::lock_guard lock(ThePosts().Lock);
    ThePosts().Calls.push_back(std::move(call));
}

void detail::Subscription::End()
{
    if (IsOver) return;
    IsOver = true;
    --SubscriptionCount;
    if (!Where) {
        delete this;
        return;
    }
    Where->HasOver = true;
    Where->Sweep();
}

detail::Channel::~Channel()
{
    // A scope that outlives its channel finds the subscription without one.
    for (Subscription* subscription : Subscriptions) {
        if (subscription->IsOver)
            delete subscription;
        else
            subscription->Where = nullptr;
    }
}

void detail::Channel::Add(Subscription* subscription)
{
    subscription->Where = this;
    Subscriptions.push_back(subscription);
    ++SubscriptionCount;
}

void detail::Channel::Sweep()
{
    if (Delivering > 0 || !HasOver) return;
    HasOver = false;
    std::vector<Subscription*> over;
    std::erase_if(Subscriptions, [&](Subscription* subscription) {
        if (subscription->IsOver) over.push_back(subscription);
        return subscription->IsOver;
    });
    for (Subscription* subscription : over) delete subscription; // its captures may end more of them
}

void Events::Deliver()
{
    if (!m_Delivered.empty()) return; // called from a handler
    std::swap(m_Order, m_Delivered);
    for (size_t i = 0; i < m_Delivered.size(); ++i) m_Delivered[i]->DeliverNext();
    m_Delivered.clear();
}

void Events::DeliverPosts()
{
    std::vector<std::function<void()>> calls;
    {
        const std::lock_guard lock(ThePosts().Lock);
        std::swap(calls, ThePosts().Calls);
    }
    for (auto& call : calls) Guard("a posted answer", call);
}

int Events::Subscriptions() { return SubscriptionCount; }

}
