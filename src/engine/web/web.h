#pragma once
#include "engine/base/loading.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {

struct WebReply {
    int Status = 0; // HTTP status; 0: no answer, see Error
    std::string Body, Error;
    bool IsTimedOut = false; // true: Error is a time limit of WebOptions
    std::vector<std::pair<std::string, std::string>> Headers;

    bool IsOk() const { return Status >= 200 && Status < 300; }
    std::string Header(std::string_view name) const; // `name`: upper or lower case; "": no such header
};

struct WebOptions {
    float MaxSeconds = 10;
    float MaxSilentSeconds = 0; // the request fails if nothing arrives for so long; 0: no limit
    size_t MaxBytes = 16 << 20; // maximum bytes of the answer; with a longer answer, the request fails
};

using WebForm = std::vector<std::pair<std::string, std::string>>; // names and values, not encoded; sent in this order

// Encodes a text for an address: writes each byte as %XX, except letters, digits, -_.~ and the characters in
// `unescaped`.
std::string UrlEncode(std::string_view text, std::string_view unescaped = "");

// A running web request. The caller can wait for it with co_await, LoadGate or Scope::When. If the object is
// destroyed, the answer is ignored.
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

// Sends web requests in its own thread, several at the same time. Answers arrive in a later frame. Follows redirects
// and checks certificates. The end of the run cancels unanswered requests without waiting.
class Web {
public:
    WebLoading Get(const std::string& url, const WebOptions& options = {});
    WebLoading Post(const std::string& url, const WebForm& form, const WebOptions& options = {});
    void Trust(const std::string& certificateFile); // also accepts servers with this certificate, for tests

private:
    class Transfers;
    WebLoading Send(const std::string& url, const WebForm* form, const WebOptions& options);

    std::string m_Trusted;
    std::shared_ptr<Transfers> m_Transfers; // created by the first request, with its thread
};

}
