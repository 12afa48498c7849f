#include "engine/base/date.h"

#include "engine/base/text.h"

#include <charconv>
#include <chrono>
#include <ctime>

namespace engine {

namespace {

constexpr int64_t UnixDays = 719162; // days from 0001-01-01 to 1970-01-01

struct Civil {
    int Year, Month, Day;
};

Civil ToCivil(int64_t ticks)
{
    const std::chrono::year_month_day day{
        std::chrono::sys_days(std::chrono::days(ticks / DateTime::DayTicks - UnixDays))};
    return {int(day.year()), int(unsigned(day.month())), int(unsigned(day.day()))};
}

// Returns the machine's offset from UTC in units of 100 ns at the time `ticks`, which is local time or UTC.
int64_t Offset(int64_t ticks, bool isLocal)
{
    time_t seconds = time_t(ticks / TimeSpan::Second - UnixDays * 86400);
    std::tm parts{};
    if (isLocal) {
        gmtime_r(&seconds, &parts);
        parts.tm_isdst = -1;
        seconds = mktime(&parts);
    }
    localtime_r(&seconds, &parts);
    return parts.tm_gmtoff * TimeSpan::Second;
}

// Reads exactly `digits` digits from the beginning of `text` and removes them from it.
bool Number(std::string_view& text, size_t digits, int& value)
{
    if (text.size() < digits) return false;
    const auto end = std::from_chars(text.data(), text.data() + digits, value);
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

int64_t Fraction(std::string_view& text) // digits after the decimal point: "5" is half a second
{
    int64_t ticks = 0, unit = TimeSpan::Second / 10;
    for (; !text.empty() && text[0] >= '0' && text[0] <= '9'; text.remove_prefix(1), unit /= 10)
        ticks += (text[0] - '0') * unit;
    return ticks;
}

void AppendFraction(std::string& out, int64_t ticks)
{
    if (const int64_t fraction = ticks % TimeSpan::Second) {
        out += Format(".{0:D7}", fraction);
        while (out.back() == '0') out.pop_back();
    }
}

}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Zone kind) : Kind(kind)
{
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                           std::chrono::day(unsigned(day))};
    if (!date.ok() || year < 1 || year > 9999 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 ||
        second > 59)
        Fail("{0}-{1}-{2} {3}:{4}:{5} is not a date", year, month, day, hour, minute, second);
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + UnixDays;
    Ticks = days * DayTicks + (hour * 3600 + minute * 60 + second) * TimeSpan::Second;
}

DateTime DateTime::Parse(std::string_view text)
{
    std::string_view rest = Trim(text);
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    const auto bad = [&] { Fail("\"{0}\" is not a date", text); };
    const auto separator = [&] { return Skip(rest, '-') || Skip(rest, '/'); };
    const auto part = [&](int& value) { return Number(rest, 2, value) || Number(rest, 1, value); };
    if (!Number(rest, 4, year) || !separator() || !part(month) || !separator() || !part(day)) bad();
    int64_t fraction = 0;
    if (!rest.empty() && (Skip(rest, 'T') || Skip(rest, ' '))) {
        if (!part(hour) || !Skip(rest, ':') || !part(minute)) bad();
        if (Skip(rest, ':') && !part(second)) bad();
        if (Skip(rest, '.')) fraction = Fraction(rest);
    }
    DateTime date(year, month, day, hour, minute, second);
    date.Ticks += fraction;
    if (Skip(rest, 'Z')) {
        date.Kind = Zone::Utc;
    } else if (!rest.empty()) {
        const int sign = rest[0] == '-' ? -1 : 1;
        int hours = 0, minutes = 0;
        rest.remove_prefix(1);
        if (!Number(rest, 2, hours) || !Skip(rest, ':') || !Number(rest, 2, minutes) || !rest.empty()) bad();
        // The text has the offset of another time zone: convert it to local time.
        date.Ticks -= sign * (hours * 60 + minutes) * 60 * TimeSpan::Second;
        date.Kind = Zone::Utc;
        date = date.ToLocal();
    }
    return date;
}

DateTime DateTime::Machine()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    const int64_t ticks = std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100;
    return DateTime(ticks + UnixDays * DayTicks, Zone::Utc).ToLocal();
}

int DateTime::Year() const { return ToCivil(Ticks).Year; }
int DateTime::Month() const { return ToCivil(Ticks).Month; }
int DateTime::Day() const { return ToCivil(Ticks).Day; }

DateTime DateTime::ToLocal() const
{
    return Kind == Zone::Local ? *this : DateTime(Ticks + Offset(Ticks, false), Zone::Local);
}

DateTime DateTime::ToUtc() const
{
    return Kind == Zone::Utc ? *this : DateTime(Ticks - Offset(Ticks, true), Zone::Utc);
}

std::string DateTime::Text() const
{
    const Civil date = ToCivil(Ticks);
    std::string out = Format("{0:D4}-{1:D2}-{2:D2}T{3:D2}:{4:D2}:{5:D2}", date.Year, date.Month, date.Day, Hour(),
                             Minute(), Second());
    AppendFraction(out, Ticks);
    if (Kind == Zone::Utc) out += 'Z';
    if (Kind == Zone::Local) {
        const int64_t minutes = Offset(Ticks, true) / TimeSpan::Second / 60;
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
    if (const size_t point = rest.find('.'); point < rest.find(':')) {
        if (!Number(rest, point, days)) bad();
        rest.remove_prefix(1);
    }
    for (int i = 0; i < 3; ++i) {
        if (i > 0 && !Skip(rest, ':')) bad();
        if (!Number(rest, 2, parts[i]) && !Number(rest, 1, parts[i])) bad();
    }
    int64_t ticks = ((days * 24LL + parts[0]) * 3600 + parts[1] * 60 + parts[2]) * Second;
    if (Skip(rest, '.')) ticks += Fraction(rest);
    if (!rest.empty()) bad();
    return {isNegative ? -ticks : ticks};
}

std::string TimeSpan::Text() const
{
    const TimeSpan size{std::abs(Ticks)};
    std::string out = Ticks < 0 ? "-" : "";
    if (size.Day()) out += Format("{0}.", size.Day());
    out += Format("{0:D2}:{1:D2}:{2:D2}", size.Hour(), size.Minute(), size.SecondOfMinute());
    AppendFraction(out, size.Ticks);
    return out;
}

}
