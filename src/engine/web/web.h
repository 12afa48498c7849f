#pragma once
#include "engine/base/loading.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {

struct WebReply {
    int Status = 0; // the server's; 0: no answer, and Error says why
    std::string Body, Error;
    std::vector<std::pair<std::string, std::string>> Headers;

    bool Ok() const { return Status >= 200 && Status < 300; }
    std::string Header(std::string_view name) const; // in any case; empty when missing
};

struct WebOptions {
    float Seconds = 10;
    size_t Most = 16 << 20; // bytes; a longer answer is an error
};

using WebForm = std::vector<std::pair<std::string, std::string>>; // order kept, encoded once

// Each byte but letters, digits and -_.~ (and those of `kept`) as %XX.
std::string WebText(std::string_view text, std::string_view kept = "");

// A request under way, for co_await, gates and Scope::When. Dropped, its answer goes nowhere.
class WebLoading : public Loading {
public:
    WebLoading() = default;
    WebLoading(Loading loading, std::shared_ptr<WebReply> reply)
        : Loading(std::move(loading)), m_Reply(std::move(reply))
    {}
    const WebReply& Result() const { return *m_Reply; }

private:
    std::shared_ptr<WebReply> m_Reply = std::make_shared<WebReply>();
};

// Requests run beside the game, several at once; their answers come with a later frame. Redirects are followed,
// certificates checked. The run ends without waiting for a server: what is unanswered then never comes.
class Web {
public:
    WebLoading Get(const std::string& url, const WebOptions& options = {});
    WebLoading Post(const std::string& url, const WebForm& form, const WebOptions& options = {});
    void Trust(const std::string& certificateFile); // beside the machine's own, for tests

private:
    class Transfers;
    WebLoading Send(const std::string& url, const WebForm* form, const WebOptions& options);

    std::string m_Trusted;
    std::shared_ptr<Transfers> m_Transfers; // with their thread, from the first request on
};

}
