#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A duration in units of 100 ns; may be negative.
struct TimeSpan {
    int64_t Ticks = 0;

    static constexpr int64_t TicksPerSecond = 10'000'000;
    static TimeSpan Days(double n) { return Seconds(n * 86400); }
    static TimeSpan Hours(double n) { return Seconds(n * 3600); }
    static TimeSpan Minutes(double n) { return Seconds(n * 60); }
    static TimeSpan Seconds(double n) { return {int64_t(n * double(TicksPerSecond) + (n < 0 ? -0.5 : 0.5))}; }
    static TimeSpan Parse(std::string_view text); // format: [-][d.]hh:mm:ss[.fffffff]

    double TotalSeconds() const { return double(Ticks) / double(TicksPerSecond); }
    double TotalMinutes() const { return TotalSeconds() / 60; }
    double TotalHours() const { return TotalSeconds() / 3600; }
    double TotalDays() const { return TotalSeconds() / 86400; }
    // complete days; Hour() returns the remaining hours
    int Day() const { return int(Ticks / (TicksPerSecond * 86400)); }
    int Hour() const { return int(Ticks / (TicksPerSecond * 3600) % 24); }
    int Minute() const { return int(Ticks / (TicksPerSecond * 60) % 60); }
    int SecondOfMinute() const { return int(Ticks / TicksPerSecond % 60); }
    std::string Text() const;

    auto operator<=>(const TimeSpan&) const = default;
    TimeSpan operator+(TimeSpan b) const { return {Ticks + b.Ticks}; }
    TimeSpan operator-(TimeSpan b) const { return {Ticks - b.Ticks}; }
    TimeSpan operator-() const { return {-Ticks}; }
};

// A date and time in units of 100 ns since the year 1: local, UTC or without a time zone. DateTime() means "never".
struct DateTime {
    enum class Zone : uint8_t { Unspecified, Utc, Local };

    int64_t Ticks = 0;
    Zone Kind = Zone::Unspecified;

    DateTime() = default;
    explicit DateTime(int64_t ticks, Zone kind = Zone::Unspecified) : Ticks(ticks), Kind(kind) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             Zone kind = Zone::Unspecified);
    // Reads "2024-05-01", optionally with time, fraction and zone. Throws if the text has another form.
    static DateTime Parse(std::string_view text);
    static DateTime MachineNow(); // the machine's local time

    bool IsNever() const { return Ticks == 0; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hour(); }
    int Minute() const { return TimeOfDay().Minute(); }
    int Second() const { return TimeOfDay().SecondOfMinute(); }
    DateTime Date() const { return DateTime(Ticks - Ticks % TicksPerDay, Kind); }
    TimeSpan TimeOfDay() const { return {Ticks % TicksPerDay}; }
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    std::string Text() const; // format of saves: 2024-05-01T05:00:00+08:00

    DateTime operator+(TimeSpan span) const { return DateTime(Ticks + span.Ticks, Kind); }
    DateTime operator-(TimeSpan span) const { return DateTime(Ticks - span.Ticks, Kind); }
    TimeSpan operator-(DateTime b) const { return {Ticks - b.Ticks}; }
    bool operator==(const DateTime& b) const { return Ticks == b.Ticks; }
    auto operator<=>(const DateTime& b) const { return Ticks <=> b.Ticks; }

    static constexpr int64_t TicksPerDay = TimeSpan::TicksPerSecond * 86400;
    static constexpr int64_t MaxTicks = 3652059 * TicksPerDay - 1; // the end of the year 9999
};

}
