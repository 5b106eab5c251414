#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A duration, in ticks of 100 ns. Throws std::overflow_error if a result is out of range.
class TimeSpan {
public:
    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : ticks(ticks) {}
    TimeSpan(int days, int hours, int minutes, int seconds, int milliseconds = 0);

    static TimeSpan FromDays(double value);
    static TimeSpan FromHours(double value);
    static TimeSpan FromMinutes(double value);
    static TimeSpan FromSeconds(double value);
    static TimeSpan FromMilliseconds(double value);
    static constexpr TimeSpan Zero() { return TimeSpan(0); }
    static constexpr TimeSpan MaxValue() { return TimeSpan(INT64_MAX); }
    static constexpr TimeSpan MinValue() { return TimeSpan(INT64_MIN); }
    /// Reads "[-][d.]hh:mm[:ss[.fffffff]]", or a single number as days. Empty if the text is anything else.
    static std::optional<TimeSpan> Parse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
    /// Days to Milliseconds return the parts of the duration: 1:30 h has Hours 1 and Minutes 30. TotalDays to
    /// TotalMilliseconds return the whole duration in one unit.
    constexpr int Days() const { return int(ticks / TicksPerDay); }
    constexpr int Hours() const { return int(ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return int(ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return int(ticks / TicksPerSecond % 60); }
    constexpr int Milliseconds() const { return int(ticks / TicksPerMillisecond % 1000); }
    constexpr double TotalDays() const { return double(ticks) / TicksPerDay; }
    constexpr double TotalHours() const { return double(ticks) / TicksPerHour; }
    constexpr double TotalMinutes() const { return double(ticks) / TicksPerMinute; }
    constexpr double TotalSeconds() const { return double(ticks) / TicksPerSecond; }
    constexpr double TotalMilliseconds() const { return double(ticks) / TicksPerMillisecond; }
    /// Returns the duration without its sign.
    TimeSpan Duration() const;

    /// Returns "[-][d.]hh:mm:ss[.fffffff]".
    std::string ToString() const;
    /// Formats with a custom pattern such as "hh\:mm\:ss" or "d\.hh". "c" gives the same as ToString().
    std::string ToString(std::string_view format) const;

    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;
    friend TimeSpan operator+(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a);
    friend TimeSpan operator*(TimeSpan a, double factor);

private:
    int64_t ticks = 0;
};

/// A point in time in UTC, in ticks of 100 ns since 0001-01-01. The latest is the end of the year 9999. Throws
/// std::out_of_range if a result lies outside of that range.
class DateTime {
public:
    constexpr DateTime() = default;
    explicit DateTime(int64_t ticks);
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);

    static constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000;
    static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999;
    static DateTime MinValue() { return DateTime(); }
    static DateTime MaxValue() { return DateTime(MaxTicks); }
    static DateTime UnixEpoch() { return DateTime(UnixEpochTicks); }
    static DateTime FromUnixSeconds(int64_t seconds);
    static DateTime FromUnixMilliseconds(int64_t milliseconds);
    /// Returns the time of the system clock. Game code must read the world's clock instead, which tests can replace.
    static DateTime SystemNow();
    /// Reads ISO 8601 ("2024-05-01T10:00:00.5+02:00", "2024-05-01"), "5/1/2024 10:00:00" with or without AM or PM, and
    /// the "R" format. Converts to UTC if the text has an offset. Empty if the text is anything else.
    static std::optional<DateTime> Parse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return int(ticks / TimeSpan::TicksPerHour % 24); }
    int Minute() const { return int(ticks / TimeSpan::TicksPerMinute % 60); }
    int Second() const { return int(ticks / TimeSpan::TicksPerSecond % 60); }
    int Millisecond() const { return int(ticks / TimeSpan::TicksPerMillisecond % 1000); }
    /// Returns 0 for Sunday to 6 for Saturday.
    int DayOfWeek() const { return int((ticks / TimeSpan::TicksPerDay + 1) % 7); }
    DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::TicksPerDay); }
    TimeSpan TimeOfDay() const { return TimeSpan(ticks % TimeSpan::TicksPerDay); }
    /// Returns the whole seconds since 1970, rounded down.
    int64_t ToUnixSeconds() const;
    int64_t ToUnixMilliseconds() const;

    DateTime AddDays(double value) const;
    DateTime AddHours(double value) const;
    DateTime AddMinutes(double value) const;
    DateTime AddSeconds(double value) const;
    DateTime AddMilliseconds(double value) const;
    /// Keeps the day of the month, or uses the last day if the new month is too short.
    DateTime AddMonths(int months) const;

    /// Formats as "MM/dd/yyyy HH:mm:ss".
    std::string ToString() const;
    /// Formats with a standard pattern ("o", "s", "u", "d", "D", "t", "T", "g", "G" or "R") or a custom one made of d,
    /// M, y, H, h, m, s, f, t and quoted text.
    std::string ToString(std::string_view format) const;

    friend constexpr auto operator<=>(DateTime, DateTime) = default;
    friend DateTime operator+(DateTime a, TimeSpan b);
    friend DateTime operator-(DateTime a, TimeSpan b);
    friend TimeSpan operator-(DateTime a, DateTime b);

private:
    int64_t ticks = 0;
};

}  // namespace Engine
