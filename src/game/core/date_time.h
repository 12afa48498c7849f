#pragma once
#include "game/core/engine_names.h"
#include "game/core/question.h"

#include <functional>
#include <string>

namespace game {

// The time when the player registered; DateTime::IsNever: not registered yet.
inline const Question<DateTime()> GetRegisterTime{"GetRegisterTime"};

// Returns true once after the daily refresh at `next` has passed, and sets `next` to the following refresh.
bool NewDay(DateTime& next);

// Corrects a saved time that may come from a wrong clock: `moment` can be at most `period` after the current time.
void KeepWithin(DateTime& moment, TimeSpan period = {});

// Calculates countdowns, and updates all features once per second of real time. The current time comes from
// The<Calendar>().
class DateTimeComponent {
public:
    // Reads the time of the daily refresh from the table GameBasic. From now on, calls `tick` once per second.
    void Begin(std::function<void(bool isInLobby)> tick);

    TimeSpan GetRefreshTimeCountDown() const;
    TimeSpan GetTimeCountDown(DateTime target) const; // negative if `target` has passed
    DateTime GetTimeTargetFromNow(int days, int hours, int minutes, int seconds) const;
    static TimeSpan GetTimeDifference(DateTime a, DateTime b);           // never negative
    static std::string GetTimeDifference2String(DateTime a, DateTime b); // hours:minutes:seconds

    int GetCumulativeTime() const; // days since the player registered, rounded up

    void StartCheckManagerUpdate() { m_IsUpdate = true; }  // in the lobby: all features are updated
    void CloseCheckManagerUpdate() { m_IsUpdate = false; } // in a battle: only features that always run are updated

private:
    bool m_IsUpdate = true;
    Scope m_Scope;
};

}
