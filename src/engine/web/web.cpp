#include "engine/web/web.h"

#include "engine/base/events.h"

#include <httplib.h>

#include <thread>

namespace engine {

std::string WebReply::Header(std::string_view name) const
{
    const auto equals = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    for (const auto& [key, value] : Headers) {
        if (std::equal(key.begin(), key.end(), name.begin(), name.end(), equals)) return value;
    }
    return {};
}

std::string WebText(std::string_view text, std::string_view kept)
{
    constexpr char digits[] = "0123456789ABCDEF";
    std::string out;
    for (const char c : text) {
        const auto byte = uint8_t(c);
        const bool isPlain = byte < 128 && std::isalnum(byte);
        if (isPlain || std::string_view("-_.~").find(c) != kept.npos || kept.find(c) != kept.npos)
            out += c;
        else
            out += '%', out += digits[byte >> 4], out += digits[byte & 15];
    }
    return out;
}

WebLoading Web::Get(const std::string& url, const WebOptions& options) { return Send(url, nullptr, options); }
WebLoading Web::Post(const std::string& url, const WebForm& form, const WebOptions& options)
{
    return Send(url, &form, options);
}

namespace {

std::string Encode(const WebForm& form)
{
    return Join(form, "&", [](const auto& field) { return WebText(field.first) + "=" + WebText(field.second); });
}

WebReply Fetch(const std::string& url, const std::string* body, const WebOptions& options, const std::string& trusted)
{
    WebReply reply;
    const size_t host = url.find("://");
    if (host == url.npos || (!url.starts_with("http://") && !url.starts_with("https://"))) {
        reply.Error = "not a web address: " + url;
        return reply;
    }
    const size_t path = std::min(url.find('/', host + 3), url.size());
    httplib::Client client(url.substr(0, path));
    if (!client.is_valid()) {
        reply.Error = "not a web address: " + url;
        return reply;
    }
    const auto end = std::chrono::steady_clock::now() + std::chrono::microseconds(int64_t(options.Seconds * 1e6));
    const auto limit = std::chrono::microseconds(std::max<int64_t>(1, int64_t(options.Seconds * 1e6)));
    client.set_connection_timeout(limit);
    client.set_read_timeout(limit);
    client.set_write_timeout(limit);
    client.set_follow_location(true);
    client.enable_server_certificate_verification(true);
    if (!trusted.empty()) client.set_ca_cert_path(trusted.c_str());

    httplib::Request request;
    request.method = body ? "POST" : "GET";
    request.path = path < url.size() ? url.substr(path) : "/";
    if (body) {
        request.body = *body;
        request.set_header("Content-Type", "application/x-www-form-urlencoded");
    }
    request.content_receiver = [&](const char* data, size_t size, uint64_t, uint64_t) {
        if (reply.Body.size() + size > options.Most)
            reply.Error = "the answer is too long";
        else if (std::chrono::steady_clock::now() > end)
            reply.Error = "no whole answer in time";
        else
            reply.Body.append(data, size);
        return reply.Error.empty();
    };
    const httplib::Result result = client.send(request);
    if (!result || !reply.Error.empty()) {
        if (reply.Error.empty()) reply.Error = httplib::to_string(result.error());
        reply.Body.clear();
        return reply;
    }
    reply.Status = result->status;
    reply.Headers.assign(result->headers.begin(), result->headers.end());
    return reply;
}

}

WebLoading Web::Send(const std::string& url, const WebForm* form, const WebOptions& options)
{
    auto reply = std::make_shared<WebReply>();
    const Answer answer;
    std::thread([=, trusted = m_Trusted, body = form ? Encode(*form) : std::string(),
                 isPost = form != nullptr]() mutable {
        WebReply got = Fetch(url, isPost ? &body : nullptr, options, trusted);
        // Handed over whole: the game thread alone touches the reply and the answer.
        engine::Post([reply = std::move(reply), answer = std::move(answer), got = std::move(got)]() mutable {
            *reply = std::move(got);
            if (reply->Status)
                answer.Done();
            else
                answer.Fail(reply->Error);
        });
    }).detach();
    return WebLoading(answer.Loading(), reply);
}

}
