/*
 * Keeps the requests that wait for a result and ends them by a message or by a timer. Begin stores
 * a request and lets Extend start its timer. Results and timers both go through End by id:
 * whichever comes first removes the request, and the later one finds nothing.
 */
#include "game/sdk/platform_requests.h"

#include "engine/base/clock.h"

#include <algorithm>

namespace game {

int PlatformRequests::Begin(Kind kind, float seconds, SdkCallback callback, const std::string& item)
{
    const int id = ++m_LastId;
    m_Pending.push_back({{id, kind, item, The<engine::Clock>().RealTime()}, std::move(callback), {}});
    Extend(id, seconds);
    return id;
}

PlatformRequests::Pending* PlatformRequests::Find(int id)
{
    const auto found =
        std::find_if(m_Pending.begin(), m_Pending.end(), [id](const auto& item) { return item.Id == id; });
    return found == m_Pending.end() ? nullptr : &*found;
}

void PlatformRequests::Extend(int id, float seconds)
{
    Pending* request = Find(id);
    if (!request) return;
    // The old timer would otherwise still end the request at the earlier limit.
    if (request->Timeout) request->Timeout->Destroy();
    request->Timeout = m_Scope.After(
        seconds, [this, id] { End(id, Outcome::Failed, "平台没有回应"); }, engine::Time::Real);
}

bool PlatformRequests::End(int id, Outcome outcome, const std::string& message)
{
    const Pending* request = Find(id);
    if (!request) return false;
    // Copied, because the removal destroys the list's element while its timer and callback are
    // still needed.
    const Pending ended = *request;
    // Remove the request first, because its handler may start a new one.
    m_Pending.remove_if([id](const Pending& one) { return one.Id == id; });
    if (ended.Timeout) ended.Timeout->Destroy();
    if (ended.Callback) ended.Callback(outcome, message);
    return true;
}

bool PlatformRequests::End(Kind kind, Outcome outcome, const std::string& message)
{
    const Request* request = Find(kind);
    return request && End(request->Id, outcome, message);
}

}
