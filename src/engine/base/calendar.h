#pragma once
#include "engine/base/date.h"

#include <functional>
#include <optional>

namespace engine {

// The day as the game sees it: everything that follows the day asks here, never the machine.
class Calendar {
public:
    DateTime Now() const;         // local, corrected from the web when allowed
    DateTime NextRefresh() const; // the next daily refresh after now
    bool IsPast(DateTime moment) const { return moment < Now(); }
    bool IsDue(DateTime moment) const { return moment <= Now(); }
    void Set(DateTime now); // tests and web time; goes on from there
    // What goes on: the frames' time, unless told otherwise. A window counts the machine's, for while it is
    // minimised, or the machine asleep, there are no frames.
    void CountBy(std::function<double()> seconds);
    void SetRefresh(TimeSpan timeOfDay) { m_Refresh = timeOfDay; }

private:
    double Seconds() const;
    std::function<double()> m_Seconds;
    std::optional<DateTime> m_Set;
    double m_SetAt = 0;
    TimeSpan m_Refresh = TimeSpan::Hours(5);
};

double MachineSeconds(); // since the machine's start, its sleep included

}
