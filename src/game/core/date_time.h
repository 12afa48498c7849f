#pragma once
#include "game/core/engine_names.h"
#include "game/core/question.h"

#include <functional>
#include <string>

namespace game {

inline const Question<DateTime()> GetRegisterTime{"GetRegisterTime"}; // of the player; never: not registered

// A daily cycle keeps the moment of its next renewal. True once when that has passed, and moves it to the next one.
bool NewDay(DateTime& next);

// For what was saved while the clock may have been wrong: what is to come lies no farther ahead than its period, and
// what has been, without a period, is not still to come.
void KeepWithin(DateTime& moment, TimeSpan period = {});

// Countdowns, and the tick of the features once a second of real time. The time itself is The<Calendar>()'s.
class DateTimeComponent {
public:
    // The refresh is that of the game's basic row. `tick` comes once a second from now on.
    void Begin(std::function<void(bool isInLobby)> tick);

    TimeSpan GetRefreshTimeCountDown() const;
    TimeSpan GetTimeCountDown(DateTime target) const; // negative once it has passed
    DateTime GetTimeTargetFromNow(int days, int hours, int minutes, int seconds) const;
    static TimeSpan GetTimeDifference(DateTime a, DateTime b); // never negative
    static std::string GetTimeDifference2String(DateTime a, DateTime b);

    int GetCumulativeTime() const; // days since the player's registration, begun ones too

    void StartCheckManagerUpdate() { m_IsUpdate = true; }  // the lobby: all of them
    void CloseCheckManagerUpdate() { m_IsUpdate = false; } // a battle: only those that always count

private:
    bool m_IsUpdate = true;
    Scope m_Scope;
};

}
