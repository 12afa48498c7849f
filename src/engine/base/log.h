#pragma once
#include "engine/base/text.h"

#include <exception>
#include <functional>
#include <source_location>

namespace engine {

enum class Level { Debug, Info, Warning, Error };

struct LogLine {
    Level What;
    std::string Text;
};

void Write(Level level, std::string text); // from any thread
// Ignores the same text from the same place until ForgetWritten, also if it happens to another object.
void WriteOnce(Level level, std::string_view place, std::string text, std::string_view object = {});
void ForgetWritten();                                                                          // when a run begins
std::function<void(const LogLine&)> ListenToLog(std::function<void(const LogLine&)> listener); // returns the former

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

using Place = std::source_location; // of the line that started something; the log names it
std::string PlaceText(const Place& place);

std::string ErrorText(const std::exception* error); // null: another type was thrown
void LogThrown(std::string_view place, const std::exception* error);
inline void LogThrown(const Place& place, const std::exception* error) { LogThrown(PlaceText(place), error); }

// Calls game code for the engine. False: it threw an exception, which is logged once with its place.
template <class P, class F>
bool Guard(const P& place, F&& call)
{
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        LogThrown(place, &error);
    } catch (...) {
        LogThrown(place, nullptr);
    }
    return false;
}

// Logs a mistake of the calling code that the engine otherwise ignores, with the caller. Only builds with the address
// sanitizer do so: there it fails the test.
#ifdef __SANITIZE_ADDRESS__
void LogMisuse(std::string_view what);
#else
inline void LogMisuse(std::string_view) {}
#endif

}
