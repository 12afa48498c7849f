#pragma once
#include "engine/web/web.h"
#include "game/core/engine_names.h"

#include <deque>
#include <functional>
#include <string>

namespace game {

// Sends statistics about the played game to the publisher's server, one report after another in the background. The
// game never waits for the server; reports that fail are lost.
class ReportServer {
public:
    static constexpr size_t MaxWaiting = 100; // maximum of waiting reports; another one replaces the oldest

    void Begin(const std::string& address); // empty address: sends nothing
    bool IsOn() const { return !m_Address.empty(); }
    // The server expects values that are URL-encoded twice; Send adds the second encoding. The callback receives the
    // data of the response; it is not called if the response contains no data.
    void Send(const std::string& report, engine::WebForm fields,
              std::function<void(const std::string& data)> onResponse = {});

private:
    struct Report {
        std::string Name;
        engine::WebForm Fields;
        std::function<void(const std::string&)> OnResponse;
    };
    void SendNext();

    std::string m_Address;
    std::deque<Report> m_Waiting;
    bool m_IsSending = false;
    Scope m_Scope;
};

}
