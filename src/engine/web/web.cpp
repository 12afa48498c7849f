/*
 * Runs HTTP requests with libcurl on one worker thread and gives the answers back to the game
 * thread. Web::Send fills a Transfer with its options and queues a pointer to it under a lock; the
 * worker adds it to the multi handle, where the curl callbacks collect the answer in Received.
 * When curl is done, the worker detaches the handle and posts a call to the game thread, which
 * publishes the answer, settles the promise and erases the Transfer. So a Transfer passes from the
 * game thread to the worker and back, and needs no lock of its own.
 */
#include "engine/web/web.h"

#include "engine/base/events.h"

#include <csignal>
#include <curl/curl.h>
#include <list>
#include <mutex>
#include <thread>

namespace engine {

std::string WebReply::Header(std::string_view name) const
{
    // The casts matter: std::tolower is undefined for negative values, and char may be signed.
    const auto equals = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    for (const auto& [key, value] : Headers) {
        // Names of different length never match. If a header occurs several times, the first one
        // wins.
        if (std::equal(key.begin(), key.end(), name.begin(), name.end(), equals)) return value;
    }
    return {};
}

std::string UrlEncode(std::string_view text, std::string_view unescaped)
{
    constexpr char digits[] = "0123456789ABCDEF";
    std::string out;
    for (const char c : text) {
        const auto byte = uint8_t(c);
        const bool isPlain = byte < 128 && std::isalnum(byte);
        if (isPlain || std::string_view("-_.~").find(c) != unescaped.npos || unescaped.find(c) != unescaped.npos) {
            out += c;
        } else {
            // Example: a space is byte 32, so 32 >> 4 = 2 and 32 & 15 = 0 give "%20".
            out += '%';
            out += digits[byte >> 4];
            out += digits[byte & 15];
        }
    }
    return out;
}

namespace {

std::string Encode(const WebForm& form)
{
    // Encoding both parts keeps a "&" or "=" inside a value from splitting the form: a = "1&2"
    // becomes "a=1%262".
    return Join(form, "&", [](const auto& field) { return UrlEncode(field.first) + "=" + UrlEncode(field.second); });
}

// A request. The web thread writes to `Received`; only the game thread uses `Reply` and `Promise`.
struct Transfer {
    CURL* Handle = curl_easy_init();
    // The encoded form. Curl does not copy it, so it must live as long as the request.
    std::string Body;
    size_t MaxBytes = 0;
    WebReply Received;
    char Reason[CURL_ERROR_SIZE] = "";

    std::shared_ptr<WebReply> Reply = std::make_shared<WebReply>();
    engine::LoadPromise Promise;

    Transfer() = default;
    // No copies: curl holds the address of this object and of its Reason buffer.
    Transfer(const Transfer&) = delete;
    ~Transfer() { curl_easy_cleanup(Handle); }
};

// Called by curl for each piece of the body. Returning less than `size` makes curl abort the
// request, and Finish then keeps the Error set here. With MaxBytes 100 and 90 bytes stored, 10
// more are accepted, but 11 end the request.
size_t AppendBody(const char* data, size_t itemSize, size_t count, void* to)
{
    auto& transfer = *static_cast<Transfer*>(to);
    const size_t size = itemSize * count;
    if (transfer.Received.Body.size() + size > transfer.MaxBytes) {
        transfer.Received.Error = "the answer is too long";
        return 0;
    }
    transfer.Received.Body.append(data, size);
    return size;
}

size_t AppendHeader(const char* data, size_t itemSize, size_t count, void* to)
{
    auto& headers = static_cast<Transfer*>(to)->Received.Headers;
    const std::string_view line(data, itemSize * count);
    // Only the first colon separates, so values may contain colons. The blank line that ends the
    // headers has none and is skipped.
    const size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) // first line of a response: discard the headers of an earlier redirect
        headers.clear();
    else if (colon != line.npos)
        headers.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
    return line.size();
}

}

// All requests of a run, and the thread that sends them.
class Web::Transfers : public std::enable_shared_from_this<Transfers> {
public:
    Transfers() : m_Thread([this] { Work(); }) {}
    // The order matters: the flag is set before the wake-up so that the worker sees it, and the
    // join comes before the clean-up because a multi handle must not be used by two threads at
    // once. Easy handles leave the multi handle before they are destroyed.
    ~Transfers()
    {
        m_IsOver = true;
        curl_multi_wakeup(m_Multi);
        m_Thread.join();
        for (Transfer& transfer : m_All) curl_multi_remove_handle(m_Multi, transfer.Handle);
        m_All.clear();
        curl_multi_cleanup(m_Multi);
    }

    Transfer& Add() { return m_All.emplace_back(); }
    // The worker may use the transfer from here on, so all its options must be set before this
    // call.
    void Start(Transfer& transfer)
    {
        const std::lock_guard lock(m_Lock);
        m_New.push_back(&transfer);
        curl_multi_wakeup(m_Multi);
    }

private:
    void Work()
    {
        sigset_t blockedSignals; // otherwise a closed connection would end the game
        sigemptyset(&blockedSignals);
        sigaddset(&blockedSignals, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &blockedSignals, nullptr);
        while (!m_IsOver) {
            {
                // The lock covers only the handover, so Start does not wait for network work.
                const std::lock_guard lock(m_Lock);
                for (Transfer* transfer : m_New) curl_multi_add_handle(m_Multi, transfer->Handle);
                m_New.clear();
            }
            int running = 0, left = 0;
            curl_multi_perform(m_Multi, &running);
            while (const CURLMsg* message = curl_multi_info_read(m_Multi, &left)) {
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            }
            // Sleeps until a socket is ready, a wake-up comes or a second has passed. Curl
            // remembers a wake-up sent before the poll, so a request queued in between is not
            // delayed.
            curl_multi_poll(m_Multi, nullptr, 0, 1000, nullptr);
        }
    }

    void Finish(CURL* handle, CURLcode result)
    {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
        WebReply& got = transfer->Received;
        if (result == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
            // Each HTTP status counts as an answer: a 404 also fulfils the promise, and callers
            // check IsOk.
            got.Status = int(status);
        } else {
            got.IsTimedOut = result == CURLE_OPERATION_TIMEDOUT;
            // The most specific reason wins: the one from AppendBody, then curl's detailed text,
            // then its general text for the code.
            if (got.Error.empty()) got.Error = *transfer->Reason ? transfer->Reason : curl_easy_strerror(result);
            got.Body.clear();
            got.Headers.clear();
        }
        // Must come before the post: once that call runs, the game thread destroys the transfer
        // and its handle.
        curl_multi_remove_handle(m_Multi, handle);
        // If the run has ended, `transfer` is already freed, so it is used only after the lock
        // succeeds. `self` also keeps the list alive during the call.
        engine::RunOnGameThread([run = weak_from_this(), transfer] {
            if (const auto self = run.lock()) self->FinishTransfer(*transfer);
        });
    }

    void FinishTransfer(Transfer& transfer)
    {
        *transfer.Reply = std::move(transfer.Received);
        // Reply is already filled here, so whoever the promise wakes can read the result.
        if (transfer.Reply->Status)
            transfer.Promise.Succeed();
        else
            transfer.Promise.Fail(transfer.Reply->Error);
        // Last step, because it destroys the transfer with its promise and handle.
        m_All.remove_if([&](const Transfer& one) { return &one == &transfer; });
    }

    CURLM* m_Multi = curl_multi_init();
    // A list, because curl and the worker keep pointers to its elements, which must not move.
    std::list<Transfer> m_All; // only used by the game thread
    std::mutex m_Lock;
    std::vector<Transfer*> m_New;
    std::atomic<bool> m_IsOver = false;
    std::thread m_Thread; // last member: starts when all others exist
};

WebLoading Web::Get(const std::string& url, const WebOptions& options) { return Send(url, nullptr, options); }
WebLoading Web::Post(const std::string& url, const WebForm& form, const WebOptions& options)
{
    return Send(url, &form, options);
}
void Web::Trust(const std::string& certificateFile) { m_Trusted = certificateFile; }

WebLoading Web::Send(const std::string& url, const WebForm* form, const WebOptions& options)
{
    if (!m_Transfers) m_Transfers = std::make_shared<Transfers>();
    Transfer& transfer = m_Transfers->Add();
    const WebLoading loading(transfer.Promise.Loading(), transfer.Reply);
    transfer.MaxBytes = options.MaxBytes;

    CURL* handle = transfer.Handle;
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_DEFAULT_PROTOCOL, "none"); // addresses must begin with http:// or https://
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    // A request that starts with https cannot be redirected to unencrypted http.
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("http:") ? "http,https" : "https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 20L);
    // Curl reads 0 as "no limit", so tiny values are raised to 1 ms.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, std::max(1L, long(options.MaxSeconds * 1000)));
    if (options.MaxSilentSeconds > 0) {
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, long(options.MaxSilentSeconds * 1000));
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L); // bytes per second
        // Whole seconds: 2.7 becomes 2, and 0.5 becomes 1 because 0 would switch the check off.
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, std::max(1L, long(options.MaxSilentSeconds)));
    }
    // Curl must not use signals in a program with several threads. It then leaves SIGPIPE alone
    // too, which is why Work blocks it.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // do not wait for pending DNS lookups on exit
    curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer.Reason);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, AppendBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, AppendHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, &transfer);
    if (!m_Trusted.empty()) curl_easy_setopt(handle, CURLOPT_CAINFO, m_Trusted.c_str());
    if (form) {
        transfer.Body = Encode(*form);
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer.Body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer.Body.c_str());
    }
    m_Transfers->Start(transfer);
    return loading;
}

}
