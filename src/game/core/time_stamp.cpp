/*
 * Asks web servers for the time, sets the game's calendar from the first plausible answer, and
 * converts between dates and timestamps. GetServerTime starts one request for each address, and
 * SetClock parses and judges each reply. The first accepted date clears m_IsCanUpdateTime, after
 * which other replies are dropped. Success, failure of all servers and the timeout all end in
 * CallBack, and the earliest of them uses up the stored function. InitAssetData has to run first,
 * because without sources GetServerTime calls back at once.
 */
#include "game/core/time_stamp.h"

#include "engine/app/app.h"
#include "engine/base/calendar.h"
#include "engine/base/clock.h"
#include "engine/web/web.h"
#include "game/core/config_asset.h"
#include "game/core/date_time.h"

#include <algorithm>
#include <array>

namespace game {

void TimeStampComponent::InitAssetData()
{
    // With a fixed date, m_Sources keeps its defaults. IsUseWebTime is then false, so no server
    // can replace that date.
    if (!engine::TheApp().Options().Date) ReadConfig("web", m_Sources, engine::FieldCheck::All);
}

void TimeStampComponent::GetServerTime(std::function<void()> callBack)
{
    m_CallBack = std::move(callBack);
    if (!m_Sources.IsUseWebTime) return CallBack();
    m_FailedServers = 0;
    for (const std::string& url : m_Sources.Urls) {
        if (!m_IsCanUpdateTime) break;
        m_Scope.Run([this, url]() -> Routine {
            const engine::WebReply reply = co_await The<engine::Web>().Get(url);
            // Another server may have set the clock while this request was waiting.
            if (!m_IsCanUpdateTime) co_return;
            if (!reply.IsOk())
                Log(engine::Level::Info, "{0} did not return the time: {1}", url,
                    reply.Error.empty() ? std::to_string(reply.Status) : reply.Error);
            // A reply whose date SetClock rejects counts as a failure too, including a first
            // implausible date that still waits for confirmation.
            if (reply.IsOk() && SetClock(reply.Header("date"))) co_return;
            if (++m_FailedServers == m_Sources.Urls.size()) CallBack(); // all servers have failed
        });
    }
    // stop waiting for servers; a late reply still sets the clock
    m_Scope.After(
        5, [this] { CallBack(); }, engine::Time::Real);
}

bool TimeStampComponent::SetClock(const std::string& date)
{
    const auto areFar = [](DateTime a, DateTime b) {
        return DateTimeComponent::GetTimeDifference(a, b) > TimeSpan::Days(180);
    };
    DateTime now;
    try {
        now = GMT2Local(date);
    } catch (const std::exception&) {
        return false; // an invalid date counts as no answer from the server
    }
    // A date within 180 days of the device's clock is accepted at once. Otherwise it must lie near
    // the previous implausible date. If the device says 2020 and two servers say 2024, the first
    // answer is only stored and the second sets the clock. Implausible dates that disagree replace
    // each other in m_Unconfirmed.
    if (areFar(now, DateTime::MachineNow()) && (m_Unconfirmed.IsNever() || areFar(now, m_Unconfirmed))) {
        Log(engine::Level::Warning, "a time server returned {0}: waiting for a second one to confirm it", now.Text());
        m_Unconfirmed = now;
        return false;
    }
    m_IsCanUpdateTime = false;
    // The game's clock becomes the server's time plus the seconds since program start.
    The<engine::Calendar>().Set(now + TimeSpan::Seconds(The<engine::Clock>().WallTime()));
    // Runs after the calendar is set, so that the callback already sees the server's time.
    CallBack();
    return true;
}

void TimeStampComponent::CallBack()
{
    // The member is emptied before the call. A later timeout or failure then finds nothing to
    // call, and the callback may itself start GetServerTime with a new function.
    if (const auto call = std::exchange(m_CallBack, nullptr)) call();
}

static const DateTime Since1970(1970, 1, 1, 0, 0, 0, DateTime::Zone::Utc);

int64_t TimeStampComponent::DateTimeOffsetConvertTimeStamp(DateTime date)
{
    const int64_t ticks = (date.ToUtc() - Since1970).Ticks;
    // rounded down, also for dates before 1970
    return ticks / TimeSpan::TicksPerSecond - (ticks % TimeSpan::TicksPerSecond < 0);
}
DateTime TimeStampComponent::TimeStampConvertUtcDateTimeOffset(int64_t seconds)
{
    return Since1970 + TimeSpan{seconds * TimeSpan::TicksPerSecond};
}
int64_t TimeStampComponent::GetNowTimeStampSeconds()
{
    return DateTimeOffsetConvertTimeStamp(DateTime::MachineNow());
}
DateTime TimeStampComponent::GetNowDateTimeOffset()
{
    // The detour through whole seconds cuts off the fraction.
    return TimeStampConvertUtcDateTimeOffset(GetNowTimeStampSeconds());
}
int64_t TimeStampComponent::GetTimeStampFromToday(int days)
{
    const DateTime today = GetNowDateTimeOffset().Date();
    const auto offset = [&](int month) { // returns the difference between local time and UTC in this month
        const DateTime first(today.Year(), month, 1, 0, 0, 0, DateTime::Zone::Local);
        return first.Ticks - first.ToUtc().Ticks;
    };
    const int64_t winter = std::min(offset(1), offset(7)); // offset without daylight saving time, on both hemispheres
    // A zone east of UTC reaches midnight earlier, so its offset is subtracted. With UTC+1 in
    // winter and UTC+2 in summer, `winter` is one hour and the result is 23:00 UTC of the day
    // before, in both seasons.
    return DateTimeOffsetConvertTimeStamp(today) + days * 86400 - winter / TimeSpan::TicksPerSecond;
}

DateTime TimeStampComponent::GMT2Local(std::string_view text)
{
    // Format of `text`: "Wed, 01 May 2024 05:00:00 GMT", or with an offset instead of GMT: "… 05:00:00 +02:00".
    static constexpr std::array months{"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                       "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    // "GMT+02:00" becomes "+02:00", which the offset branch below can read.
    const std::string plain = engine::Replace(std::string(text), "GMT+", "+");
    const auto parts = engine::Words(plain);
    // Texts of any other shape go to the general parser. The weekday is only used to recognise the
    // format and is not compared with the date.
    if (parts.size() != 6 || !parts[0].ends_with(',')) return DateTime::Parse(text).ToLocal();
    const auto month = std::find(months.begin(), months.end(), parts[2]);
    const auto time = engine::Split(parts[4], ':');
    if (month == months.end() || time.size() != 3) engine::Fail("\"{0}\" is not a date", text);
    DateTime utc(ToInt(parts[3]), int(month - months.begin()) + 1, ToInt(parts[1]), ToInt(time[0]), ToInt(time[1]),
                 ToInt(time[2]), DateTime::Zone::Utc);
    if (parts[5] != "GMT") {
        // Without the colon, "+02:00" and "+0200" are the same five characters.
        const std::string zone = engine::Replace(std::string(parts[5]), ":", "");
        if (zone.size() != 5 || (zone[0] != '+' && zone[0] != '-')) engine::Fail("\"{0}\" is not a date", text);
        const TimeSpan offset = TimeSpan::Minutes(ToInt(std::string_view(zone).substr(1, 2)) * 60 +
                                                  ToInt(std::string_view(zone).substr(3)));
        // Local time ahead of UTC is reduced to get UTC: 05:00:00 +02:00 is 03:00:00 UTC.
        utc = zone[0] == '+' ? utc - offset : utc + offset;
    }
    return utc.ToLocal();
}

}
