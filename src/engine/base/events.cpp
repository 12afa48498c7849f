#include "engine/base/events.h"

#include <mutex>

namespace engine {

namespace {
// Functions passed to RunOnGameThread. Not a service, because other threads may call it after the services are
// destroyed.
struct GameThreadCalls {
    std::mutex Lock;
    std::vector<std::function<void()>> Calls;
};

GameThreadCalls& TheGameThreadCalls()
{
    static GameThreadCalls& calls = *new GameThreadCalls;
    return calls;
}

int SubscriptionCount = 0;
}

void detail::Queue(Channel& channel) { The<Events>().m_Queue.push_back(&channel); }

void RunOnGameThread(std::function<void()> call)
{
    const std::lock_guard lock(TheGameThreadCalls().Lock);
    TheGameThreadCalls().Calls.push_back(std::move(call));
}

detail::Subscription::Subscription() { ++SubscriptionCount; }
detail::Subscription::~Subscription() { --SubscriptionCount; }

void detail::Subscription::End()
{
    m_IsOver = true;
    List->Sweep(); // destroys this object, unless its handler is running
}

void Events::Deliver()
{
    if (!m_Delivering.empty()) return; // called by a handler: the outer Deliver continues
    std::swap(m_Queue, m_Delivering);
    for (size_t i = 0; i < m_Delivering.size(); ++i) m_Delivering[i]->DeliverNext();
    m_Delivering.clear();
}

void Events::RunGameThreadCalls()
{
    std::vector<std::function<void()>> calls;
    {
        const std::lock_guard lock(TheGameThreadCalls().Lock);
        std::swap(calls, TheGameThreadCalls().Calls);
    }
    for (auto& call : calls) TryCall("a call on the game thread", call);
}

int Events::HandlerCount() { return SubscriptionCount; }

}
