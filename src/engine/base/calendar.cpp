#include "engine/base/calendar.h"

#include "engine/base/clock.h"
#include "engine/base/services.h"

#include <ctime>

namespace engine {

DateTime Calendar::Now() const
{
    return m_Set ? *m_Set + TimeSpan::Seconds(Seconds() - m_SetAt) : DateTime::Machine();
}

DateTime Calendar::NextRefresh() const
{
    const DateTime now = Now(), today = now.Date() + m_Refresh;
    return now < today ? today : today + TimeSpan::Days(1);
}

void Calendar::Set(DateTime now)
{
    m_Set = now;
    if (now.Kind == DateTime::Zone::Unspecified) m_Set->Kind = DateTime::Zone::Local;
    m_SetAt = Seconds();
}

double Calendar::Seconds() const { return m_Seconds ? m_Seconds() : The<Clock>().Wall(); }

void Calendar::SetTimeSource(std::function<double()> seconds)
{
    const auto now = m_Set ? std::optional(Now()) : std::nullopt;
    m_Seconds = std::move(seconds);
    if (now) Set(*now);
}

double MachineSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

}
