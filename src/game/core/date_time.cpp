/*
 * Does all calculations with the engine's calendar, whose daily refresh Begin sets from a table.
 * Begin therefore has to run before results that depend on the refresh are used. It also starts
 * the tick that drives the features.
 */
#include "game/core/date_time.h"

#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "game/data/rows/system.h"

#include <cmath>

namespace game {

bool StartNewDay(DateTime& next)
{
    const auto& calendar = The<engine::Calendar>();
    // Must be read before `next` is overwritten. Afterwards `next` is the coming refresh, so a
    // second call on the same day returns false.
    const bool isNew = calendar.IsPast(next);
    next = isNew ? calendar.NextRefresh() : std::min(next, calendar.NextRefresh()); // corrects `next` if too late
    return isNew;
}

void CorrectSavedTime(DateTime& moment, TimeSpan period)
{
    // Only times too far ahead are changed; earlier ones stay as they are.
    moment = std::min(moment, The<engine::Calendar>().Now() + period);
}

void DateTimeComponent::Begin(std::function<void(bool isInLobby)> tick)
{
    m_Scope.Begin();
    const std::string& refresh = engine::Rows<DRGameBasic>().Get(10000).FunctionRefresh;
    const bool hasDate = refresh.find('-') != std::string::npos; // the text may contain a date, which is ignored
    // Parse gets a full date in either case: "05:00:00" becomes "2000-01-01 05:00:00", and only
    // the 5 hours are used.
    The<engine::Calendar>().SetRefresh(DateTime::Parse(hasDate ? refresh : "2000-01-01 " + refresh).TimeOfDay());
    // `m_IsUpdate` is read at each tick, so switching it takes effect within a second, without a
    // new timer.
    m_Scope.Every(
        1, [this, tick = std::move(tick)] { tick(m_IsUpdate); }, engine::Time::Real);
}

TimeSpan DateTimeComponent::GetRefreshTimeCountDown() const
{
    return GetTimeCountDown(The<engine::Calendar>().NextRefresh());
}
TimeSpan DateTimeComponent::GetTimeCountDown(DateTime target) const { return target - The<engine::Calendar>().Now(); }

DateTime DateTimeComponent::GetTimeTargetFromNow(int days, int hours, int minutes, int seconds) const
{
    return The<engine::Calendar>().Now() + TimeSpan::Days(days) + TimeSpan::Hours(hours) +
           TimeSpan::Minutes(minutes) + TimeSpan::Seconds(seconds);
}

TimeSpan DateTimeComponent::GetTimeDifference(DateTime a, DateTime b) { return a > b ? a - b : b - a; }

std::string DateTimeComponent::GetTimeDifference2String(DateTime a, DateTime b)
{
    const TimeSpan span = GetTimeDifference(a, b);
    // Days are added to the hours: 1 day and 2 hours start with 26.
    return Format("{0}:{1}:{2}", span.Day() * 24 + span.Hour(), span.Minute(), span.SecondOfMinute());
}

int DateTimeComponent::GetCumulativeTime() const
{
    // A player who registered 2.1 days ago gets 3.
    return int(std::ceil((The<engine::Calendar>().Now() - GetRegisterTime()).TotalDays()));
}

}
