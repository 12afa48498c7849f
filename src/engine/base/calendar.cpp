#include "engine/base/calendar.h"

#include "engine/base/clock.h"
#include "engine/base/services.h"

namespace engine {

DateTime Calendar::Now() const
{
    return m_Set ? *m_Set + TimeSpan::Seconds(The<Clock>().Real() - m_SetAt) : DateTime::Machine();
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
    m_SetAt = The<Clock>().Real();
}

}
