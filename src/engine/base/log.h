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

void Write(Level level, std::string text);                             // from any thread
void WriteOnce(Level level, std::string_view place, std::string text); // again: only counted, until ForgetWritten
void ForgetWritten();                                                  // a new run tells everything anew
std::function<void(const LogLine&)> ListenToLog(std::function<void(const LogLine&)> listener); // gives the former one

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

// Where the engine calls the game. False: it threw, and that was logged once with its place.
void LogThrown(std::string_view place, const std::exception* error);
template <class F>
bool Guard(std::string_view place, F&& call)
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

using Place = std::source_location; // of the line that started a thing; names it in the log
std::string PlaceText(const Place& place);
template <class F>
bool Guard(const Place& place, F&& call)
{
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        LogThrown(PlaceText(place), &error);
    } catch (...) {
        LogThrown(PlaceText(place), nullptr);
    }
    return false;
}

}
