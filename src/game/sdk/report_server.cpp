/*
 * Queues reports and posts them one at a time. Send encodes a report and appends it, and SendNext
 * posts the oldest one unless another is under way. The reply clears m_IsSending and calls
 * SendNext again, until the queue is empty. Begin has to set an address first, because Send drops
 * reports without one.
 */
#include "game/sdk/report_server.h"

#include "engine/base/fields.h"

namespace game {

namespace {
struct APIResponseInfo {
    int code = 0;
    std::string msg, data;
    void Fields(Archive& a) { a("code", code)("msg", msg)("data", data); }
};

std::string DataOf(const engine::WebReply& reply) // empty: no valid response
{
    APIResponseInfo answer;
    try {
        // A failed reply leaves the answer empty, just like a response without data.
        if (reply.IsOk()) engine::ReadJson(reply.Body, answer);
    } catch (const std::exception& error) {
        LogOnce(engine::Level::Warning, "invalid response from the report server, ignored: {0}", error.what());
        return {};
    }
    return answer.data;
}
}

void ReportServer::Begin(const std::string& address)
{
    m_Scope.Begin();
    m_Waiting.clear();
    m_IsSending = false;
    m_Address = address;
}

void ReportServer::Send(const std::string& report, engine::WebForm fields,
                        std::function<void(const std::string& data)> onResponse)
{
    if (!IsOn()) return;
    for (auto& [name, value] : fields) value = engine::UrlEncode(value);
    // The report that is being sent has already left the queue and does not count.
    if (m_Waiting.size() == MaxWaiting) m_Waiting.pop_front();
    m_Waiting.push_back({report, std::move(fields), std::move(onResponse)});
    SendNext();
}

void ReportServer::SendNext()
{
    if (m_IsSending || m_Waiting.empty()) return;
    m_IsSending = true;
    const Report next = std::move(m_Waiting.front());
    m_Waiting.pop_front();
    const auto sent =
        The<engine::Web>().Post(m_Address + "/api/kestrine/" + next.Name, next.Fields, {.MaxBytes = 1 << 16});
    m_Scope.When(sent, [this, onResponse = next.OnResponse](const engine::WebLoading& reply) {
        // Cleared before the callback, so that a report sent from inside it can start at once. The
        // SendNext below then finds the flag set again and returns.
        m_IsSending = false;
        const std::string data = onResponse ? DataOf(reply.Result()) : "";
        if (!data.empty()) onResponse(data);
        SendNext();
    });
}

}
