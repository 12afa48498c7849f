/*
 * Computes the date from a set date plus the seconds counted since then, or takes the machine's
 * time if none was set.
 */
#include "engine/base/calendar.h"

#include "engine/base/clock.h"
#include "engine/base/services.h"

#include <ctime>

namespace engine {

DateTime Calendar::Now() const
{
    return m_SetDate ? *m_SetDate + TimeSpan::Seconds(Seconds() - m_SetSeconds) : DateTime::MachineNow();
}

DateTime Calendar::NextRefresh() const
{
    const DateTime now = Now(), today = now.Date() + m_Refresh;
    // With a refresh at 5:00, 4:59 gives 5:00 today, but 5:00 itself gives tomorrow.
    return now < today ? today : today + TimeSpan::Days(1);
}

void Calendar::Set(DateTime now)
{
    m_SetDate = now;
    // ToLocal would shift an unspecified time as if it were UTC.
    if (now.Kind == DateTime::Zone::Unspecified) m_SetDate->Kind = DateTime::Zone::Local;
    m_SetSeconds = Seconds();
}

double Calendar::Seconds() const { return m_TimeSource ? m_TimeSource() : The<Clock>().WallTime(); }

void Calendar::SetTimeSource(std::function<double()> seconds)
{
    // Read with the old source, because the new one may count from another start.
    const auto now = m_SetDate ? std::optional(Now()) : std::nullopt;
    m_TimeSource = std::move(seconds);
    if (now) Set(*now);
}

double MachineSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

}
