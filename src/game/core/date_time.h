#pragma once
#include "game/core/engine_names.h"
#include "game/core/query.h"

#include <functional>
#include <string>

namespace game {

// The time when the player registered; DateTime::IsNever: not registered yet.
inline const Query<DateTime()> GetRegisterTime{"GetRegisterTime"};

// Returns true once after the daily refresh at `next` has passed, and sets `next` to the following refresh.
bool StartNewDay(DateTime& next);

// Corrects a saved time that may come from a wrong clock: `moment` can be at most `period` after the current time.
void CorrectSavedTime(DateTime& moment, TimeSpan period = {});

// Calculates countdowns, and updates all features once per second of real time. The current time comes from
// The<Calendar>().
class DateTimeComponent {
public:
    // Reads the time of the daily refresh from the table GameBasic. From now on, calls `tick` once per second.
    void Begin(std::function<void(bool isInLobby)> tick);

    TimeSpan GetRefreshTimeCountDown() const;
    TimeSpan GetTimeCountDown(DateTime target) const; // time until `target`; negative if it has passed
    DateTime GetTimeTargetFromNow(int days, int hours, int minutes, int seconds) const;
    static TimeSpan GetTimeDifference(DateTime a, DateTime b);           // never negative
    static std::string GetTimeDifference2String(DateTime a, DateTime b); // format: hours:minutes:seconds

    int GetCumulativeTime() const; // days since the player registered, rounded up

    void StartCheckManagerUpdate() { m_IsUpdate = true; }  // from now on, updates all features (used in the lobby)
    void CloseCheckManagerUpdate() { m_IsUpdate = false; } // from now on, updates only features that always run

private:
    bool m_IsUpdate = true;
    Scope m_Scope;
};

}
