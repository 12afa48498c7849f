/*
 * Converts dates and lengths of time between ticks of 100 ns, calendar parts and text. Ticks count
 * from 0001-01-01, but std::chrono counts days from 1970-01-01, so UnixDays is added or subtracted
 * wherever the two meet. The parsers remove piece after piece from the front of a string_view and
 * throw at the first one that does not fit. UtcOffset asks the system for the time zone, so
 * conversions between local time and UTC depend on the machine's settings.
 */
#include "engine/base/date.h"

#include "engine/base/text.h"

#include <charconv>
#include <chrono>
#include <ctime>

namespace engine {

namespace {

constexpr int64_t UnixDays = 719162; // days from 0001-01-01 to 1970-01-01

struct YearMonthDay {
    int Year, Month, Day;
};

YearMonthDay ToYearMonthDay(int64_t ticks)
{
    // The division drops the time of day. Day 719162 becomes day 0 of std::chrono, 1970-01-01.
    const std::chrono::year_month_day day{
        std::chrono::sys_days(std::chrono::days(ticks / DateTime::TicksPerDay - UnixDays))};
    return {int(day.year()), int(unsigned(day.month())), int(unsigned(day.day()))};
}

// Returns the machine's offset from UTC in units of 100 ns at the time `ticks`, which is local time or UTC.
int64_t UtcOffset(int64_t ticks, bool isLocal)
{
    time_t seconds = time_t(ticks / TimeSpan::TicksPerSecond - UnixDays * 86400);
    std::tm parts{};
    if (isLocal) {
        // Splits the local time into its parts as if it were UTC, which changes nothing in them;
        // mktime then reads these parts as local time. In a zone one hour ahead, 12:00 stays 12:00
        // here and mktime returns the moment 11:00 UTC.
        gmtime_r(&seconds, &parts);
        // Lets mktime find out whether daylight saving time applies on that date.
        parts.tm_isdst = -1;
        seconds = mktime(&parts);
    }
    localtime_r(&seconds, &parts);
    return parts.tm_gmtoff * TimeSpan::TicksPerSecond;
}

// Reads exactly `digits` digits from the beginning of `text` and removes them from it.
bool ReadDigits(std::string_view& text, size_t digits, int& value)
{
    if (text.size() < digits) return false;
    const auto end = std::from_chars(text.data(), text.data() + digits, value);
    // Fails if a non-digit comes too early, as in "7:" for two digits. `text` is then unchanged,
    // so callers can try again with fewer digits.
    if (end.ptr != text.data() + digits || value < 0) return false;
    text.remove_prefix(digits);
    return true;
}

bool Skip(std::string_view& text, char c)
{
    if (!text.starts_with(c)) return false;
    text.remove_prefix(1);
    return true;
}

int64_t ReadFraction(std::string_view& text) // digits after the decimal point: "5" is half a second
{
    // The first digit counts tenths of a second: "25" gives 2 × 1,000,000 + 5 × 100,000 ticks.
    // From the eighth digit on, `unit` is 0, so further digits are skipped without effect.
    int64_t ticks = 0, unit = TimeSpan::TicksPerSecond / 10;
    for (; !text.empty() && text[0] >= '0' && text[0] <= '9'; text.remove_prefix(1), unit /= 10)
        ticks += (text[0] - '0') * unit;
    return ticks;
}

void AppendFraction(std::string& out, int64_t ticks)
{
    if (const int64_t fraction = ticks % TimeSpan::TicksPerSecond) {
        // Seven digits keep the leading zeros: 50,000 ticks become ".0050000" and then ".005". The
        // loop ends because the fraction is not 0.
        out += Format(".{0:D7}", fraction);
        while (out.back() == '0') out.pop_back();
    }
}

}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Zone kind) : Kind(kind)
{
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                           std::chrono::day(unsigned(day))};
    // ok() rejects days that the month does not have, such as 2023-02-29. Hour 24 and second 60
    // are rejected too.
    if (!date.ok() || year < 1 || year > 9999 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
        second > 59)
        Fail("{0}-{1}-{2} {3}:{4}:{5} is not a date", year, month, day, hour, minute, second);
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + UnixDays;
    Ticks = days * TicksPerDay + (hour * 3600 + minute * 60 + second) * TimeSpan::TicksPerSecond;
}

DateTime DateTime::Parse(std::string_view text)
{
    std::string_view rest = Trim(text);
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    const auto bad = [&] { Fail("\"{0}\" is not a date", text); };
    const auto separator = [&] { return Skip(rest, '-') || Skip(rest, '/'); };
    // Tries two digits first, so that "2024-3-5" and "2024-03-05" both work.
    const auto part = [&](int& value) { return ReadDigits(rest, 2, value) || ReadDigits(rest, 1, value); };
    if (!ReadDigits(rest, 4, year) || !separator() || !part(month) || !separator() || !part(day)) bad();
    int64_t fraction = 0;
    // The time is optional, and so are its seconds; missing parts stay 0.
    if (!rest.empty() && (Skip(rest, 'T') || Skip(rest, ' '))) {
        if (!part(hour) || !Skip(rest, ':') || !part(minute)) bad();
        if (Skip(rest, ':') && !part(second)) bad();
        if (Skip(rest, '.')) fraction = ReadFraction(rest);
    }
    DateTime date(year, month, day, hour, minute, second);
    date.Ticks += fraction;
    if (Skip(rest, 'Z')) {
        // Unlike a text with an offset, this one stays in UTC.
        date.Kind = Zone::Utc;
    } else if (!rest.empty()) {
        const int sign = rest[0] == '-' ? -1 : 1;
        int hours = 0, minutes = 0;
        rest.remove_prefix(1);
        if (!ReadDigits(rest, 2, hours) || !Skip(rest, ':') || !ReadDigits(rest, 2, minutes) || !rest.empty()) bad();
        // The text has the offset of another time zone: convert it to local time.
        date.Ticks -= sign * (hours * 60 + minutes) * 60 * TimeSpan::TicksPerSecond;
        // Now the ticks are UTC: 12:00+02:00 has become 10:00, which ToLocal moves to the
        // machine's zone.
        date.Kind = Zone::Utc;
        date = date.ToLocal();
    }
    return date;
}

DateTime DateTime::MachineNow()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    // Nanoseconds divided by 100 are ticks, still counted from 1970.
    const int64_t ticks = std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100;
    return DateTime(ticks + UnixDays * TicksPerDay, Zone::Utc).ToLocal();
}

int DateTime::Year() const { return ToYearMonthDay(Ticks).Year; }
int DateTime::Month() const { return ToYearMonthDay(Ticks).Month; }
int DateTime::Day() const { return ToYearMonthDay(Ticks).Day; }

DateTime DateTime::ToLocal() const
{
    // An unspecified time is treated as UTC here, but as local time in ToUtc.
    return Kind == Zone::Local ? *this : DateTime(Ticks + UtcOffset(Ticks, false), Zone::Local);
}

DateTime DateTime::ToUtc() const
{
    return Kind == Zone::Utc ? *this : DateTime(Ticks - UtcOffset(Ticks, true), Zone::Utc);
}

std::string DateTime::Text() const
{
    const YearMonthDay date = ToYearMonthDay(Ticks);
    std::string out = Format("{0:D4}-{1:D2}-{2:D2}T{3:D2}:{4:D2}:{5:D2}", date.Year, date.Month, date.Day, Hour(),
                             Minute(), Second());
    AppendFraction(out, Ticks);
    if (Kind == Zone::Utc) out += 'Z';
    if (Kind == Zone::Local) {
        // The offset is that of the date itself, so summer and winter dates can differ. The sign
        // is written separately: -210 minutes become "-03:30".
        const int64_t minutes = UtcOffset(Ticks, true) / TimeSpan::TicksPerSecond / 60;
        out += Format("{0}{1:D2}:{2:D2}", minutes < 0 ? "-" : "+", std::abs(minutes) / 60, std::abs(minutes) % 60);
    }
    return out;
}

TimeSpan TimeSpan::Parse(std::string_view text)
{
    std::string_view rest = Trim(text);
    const auto bad = [&] { Fail("\"{0}\" is not a length of time", text); };
    const bool isNegative = Skip(rest, '-');
    int days = 0, parts[3] = {};
    // A point before the first colon ends the days, as in "1.02:03:04"; in "02:03:04.5" it begins
    // the fraction.
    if (const size_t point = rest.find('.'); point < rest.find(':')) {
        if (!ReadDigits(rest, point, days)) bad();
        rest.remove_prefix(1);
    }
    for (int i = 0; i < 3; ++i) {
        if (i > 0 && !Skip(rest, ':')) bad();
        // Only the number of digits is limited, not the value: "00:90:00" is an hour and a half.
        if (!ReadDigits(rest, 2, parts[i]) && !ReadDigits(rest, 1, parts[i])) bad();
    }
    // 24LL makes the calculation 64 bits wide, so that many days do not overflow an int.
    // "1.02:03:04" gives 26 × 3600 + 184 = 93,784 seconds.
    int64_t ticks = ((days * 24LL + parts[0]) * 3600 + parts[1] * 60 + parts[2]) * TicksPerSecond;
    if (Skip(rest, '.')) ticks += ReadFraction(rest);
    if (!rest.empty()) bad();
    return {isNegative ? -ticks : ticks};
}

std::string TimeSpan::Text() const
{
    // Formats the absolute value, so that the minus appears once, in front: "-01:30:00".
    const TimeSpan size{std::abs(Ticks)};
    std::string out = Ticks < 0 ? "-" : "";
    if (size.Day()) out += Format("{0}.", size.Day());
    out += Format("{0:D2}:{1:D2}:{2:D2}", size.Hour(), size.Minute(), size.SecondOfMinute());
    AppendFraction(out, size.Ticks);
    return out;
}

}
