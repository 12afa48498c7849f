#pragma once
#include "engine/base/text.h"

#include <exception>
#include <functional>
#include <source_location>

namespace engine {

enum class Level { Debug, Info, Warning, Error };

struct LogLine {
    Level Severity;
    std::string Text;
};

void Write(Level level, std::string text); // can be called from any thread
// Logs the same text from the same place in the code only once, even for different objects, until ResetLogOnce is
// called.
void WriteOnce(Level level, std::string_view origin, std::string text, std::string_view object = {});
void ResetLogOnce(); // lets WriteOnce log each text again; called when a run of the game begins
// Sets the function that receives all log lines, and returns the former one.
std::function<void(const LogLine&)> ListenToLog(std::function<void(const LogLine&)> listener);

template <class... A>
void Log(Level level, std::string_view text, const A&... values)
{
    Write(level, Format(text, values...));
}
template <class... A>
void LogOnce(Level level, std::string_view text, const A&... values)
{
    WriteOnce(level, {}, Format(text, values...));
}

using SourceLocation = std::source_location; // source line for error messages
std::string LocationText(const SourceLocation& origin);

std::string ErrorText(const std::exception* error); // null: the thrown object is not a std::exception
void LogException(std::string_view origin, const std::exception* error);
inline void LogException(const SourceLocation& origin, const std::exception* error)
{
    LogException(LocationText(origin), error);
}

// Calls game code and catches its exceptions. False: `call` threw an exception, which is logged once with `origin`.
template <class P, class F>
bool TryCall(const P& origin, F&& call)
{
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        LogException(origin, &error);
    } catch (...) {
        LogException(origin, nullptr);
    }
    return false;
}

// Logs a mistake of game code that the engine otherwise ignores, and the function that made it. Does so only in
// builds with the address sanitizer, where such a log line fails the test.
#ifdef __SANITIZE_ADDRESS__
void LogMisuse(std::string_view what);
#else
inline void LogMisuse(std::string_view) {}
#endif

}
