#pragma once
#include "engine/base/date.h"

#include <functional>
#include <optional>

namespace engine {

// The game's date and time. Everything that depends on the date uses this class, never the machine's clock.
class Calendar {
public:
    DateTime Now() const;         // local time; corrected with web time if that is allowed
    DateTime NextRefresh() const; // next time when daily limits and free gifts are renewed
    bool IsPast(DateTime moment) const { return moment < Now(); }
    bool IsDue(DateTime moment) const { return moment <= Now(); } // unlike IsPast, already true at the moment itself
    void Set(DateTime now); // sets the time, which continues from `now`; for tests and web time
    // Sets the clock that advances the time; default: the sum of all frames. The game's window uses MachineSeconds,
    // because no frames run while it is minimised or while the machine sleeps.
    void SetTimeSource(std::function<double()> seconds);
    void SetRefresh(TimeSpan timeOfDay) { m_Refresh = timeOfDay; }

private:
    double Seconds() const;
    std::function<double()> m_TimeSource;
    std::optional<DateTime> m_SetDate;
    double m_SetSeconds = 0;
    TimeSpan m_Refresh = TimeSpan::Hours(5);
};

double MachineSeconds(); // seconds since the machine started, including its sleep

}
