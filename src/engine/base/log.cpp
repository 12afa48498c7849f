/*
 * Sends each message to a single listener, or to stderr while there is none; debug messages are
 * then dropped. WriteOnce filters repeated texts before they reach Write. One mutex guards the
 * listener and the table of texts already written, and it is held only briefly because the
 * functions here call each other.
 */
#include "engine/base/log.h"

#include <cstdio>
#include <mutex>
#include <unordered_map>

#ifdef __SANITIZE_ADDRESS__
#include <execinfo.h>
#include <sanitizer/common_interface_defs.h>
#endif

namespace engine {

namespace {
// The state of the log. Not a service, because messages are also logged after the services are destroyed.
struct LogState {
    std::mutex Lock;
    std::function<void(const LogLine&)> Listener;
    std::unordered_map<std::string, int> Written;
};

LogState& TheLogState()
{
    // Never deleted, so the lock and listener remain usable while static objects are destroyed at
    // exit.
    static LogState& state = *new LogState;
    return state;
}
}

void Write(Level level, std::string text)
{
    static const char* const names[] = {"debug", "info", "warning", "error"};
    const LogLine line{level, std::move(text)};
    std::function<void(const LogLine&)> listener;
    {
        const std::lock_guard lock(TheLogState().Lock);
        // Copied so that it can be called after the lock is released. A listener that logs would
        // otherwise lock the same mutex twice. A replaced listener may thus still receive a line
        // that was already on its way.
        listener = TheLogState().Listener;
        if (!listener && level != Level::Debug)
            std::fprintf(stderr, "%s: %s\n", names[int(level)], line.Text.c_str());
    }
    if (listener) listener(line);
}

void WriteOnce(Level level, std::string_view origin, std::string text, std::string_view object)
{
    if (!origin.empty()) text = std::string(origin) + ": " + text;
    {
        const std::lock_guard lock(TheLogState().Lock);
        if (TheLogState().Written[text]++ > 0) return;
    }
    // Added after the lookup, so the object is not part of the key and a second object with the
    // same error stays silent.
    if (!object.empty()) text = Format("{0} ({1})", text, object);
    Write(level, std::move(text));
}

void ResetLogOnce()
{
    const std::lock_guard lock(TheLogState().Lock);
    TheLogState().Written.clear();
}

std::function<void(const LogLine&)> ListenToLog(std::function<void(const LogLine&)> listener)
{
    const std::lock_guard lock(TheLogState().Lock);
    std::swap(TheLogState().Listener, listener);
    return listener;
}

std::string ErrorText(const std::exception* error) { return error ? error->what() : "exception of an unknown type"; }

void LogException(std::string_view origin, const std::exception* error)
{
    WriteOnce(Level::Error, origin, ErrorText(error));
}

std::string LocationText(const SourceLocation& origin)
{
    return Format("{0}:{1}", origin.file_name(), origin.line());
}

#ifdef __SANITIZE_ADDRESS__
void LogMisuse(std::string_view what)
{
    void* calls[32];
    const int count = backtrace(calls, 32);
    // Index 0 is this function itself.
    for (int i = 1; i < count; ++i) {
        // Receives one text per function at the address calls[i], such as "game::Enemy::Die()
        // src/game/battle/enemies/enemy.cpp:120", inlined functions first. An empty text ends the list.
        char frames[2000] = "";
        // A return address points behind the call, so 1 is subtracted to get the line of the call
        // itself. The last byte of the zeroed buffer is withheld, so the list still ends if the
        // buffer is full.
        __sanitizer_symbolize_pc(static_cast<char*>(calls[i]) - 1, "%f %s:%l", frames, sizeof frames - 1);
        for (std::string_view frame = frames; !frame.empty(); frame = frame.data() + frame.size() + 1) {
            // The first function outside the engine and the system headers is taken as the
            // culprit; if there is none, nothing is logged.
            if (frame.find("src/engine/") == frame.npos && frame.find("/usr/") == frame.npos)
                return LogOnce(Level::Error, "{0} by {1}", what, frame);
        }
    }
}
#endif

}
