#pragma once
#include "engine/web/web.h"
#include "game/core/engine_names.h"

#include <deque>
#include <functional>
#include <string>

namespace game {

// Tells the makers' server what is played: one report after the other, beside the game. Nobody ever waits for it, and
// what it does not take is lost.
class ReportServer {
public:
    static constexpr size_t Most = 100; // that wait; then the oldest goes

    void Begin(const std::string& address); // empty: there is no server, and nothing is sent
    bool IsOn() const { return !m_Address.empty(); }
    // Values go out as the server reads them: encoded once more than a form needs. `answered` hears the data of the
    // server's answer, if it gives one.
    void Send(const std::string& report, engine::WebForm fields,
              std::function<void(const std::string& data)> answered = {});

private:
    struct Report {
        std::string Name;
        engine::WebForm Fields;
        std::function<void(const std::string&)> Answered;
    };
    void SendNext();

    std::string m_Address;
    std::deque<Report> m_Waiting;
    bool m_IsSending = false;
    Scope m_Scope;
};

}
