#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A length of time in ticks of 100 ns. Arithmetic beyond its range throws std::overflow_error.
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
    /// "[-][d.]hh:mm[:ss[.fffffff]]", or whole days.
    static std::optional<TimeSpan> Parse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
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
    TimeSpan Duration() const;

    /// The constant form: "[-][d.]hh:mm:ss[.fffffff]".
    std::string ToString() const;
    /// A custom form such as "hh\:mm\:ss" or "d\.hh"; "c" is the constant one.
    std::string ToString(std::string_view format) const;

    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;
    friend TimeSpan operator+(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a);
    friend TimeSpan operator*(TimeSpan a, double factor);

private:
    int64_t ticks = 0;
};

/// An instant in UTC, in ticks of 100 ns since 0001-01-01, up to the end of 9999. Arithmetic beyond throws
/// std::out_of_range.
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
    /// Of the machine. Game code reads the world's clock instead.
    static DateTime SystemNow();
    /// ISO 8601 ("2024-05-01T10:00:00.5+02:00", "2024-05-01"), "5/1/2024 10:00:00", also with AM or PM, and the "R"
    /// form; an offset is taken into account, none means UTC.
    static std::optional<DateTime> Parse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return int(ticks / TimeSpan::TicksPerHour % 24); }
    int Minute() const { return int(ticks / TimeSpan::TicksPerMinute % 60); }
    int Second() const { return int(ticks / TimeSpan::TicksPerSecond % 60); }
    int Millisecond() const { return int(ticks / TimeSpan::TicksPerMillisecond % 1000); }
    /// 0 is Sunday.
    int DayOfWeek() const { return int((ticks / TimeSpan::TicksPerDay + 1) % 7); }
    DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::TicksPerDay); }
    TimeSpan TimeOfDay() const { return TimeSpan(ticks % TimeSpan::TicksPerDay); }
    /// Rounded down.
    int64_t ToUnixSeconds() const;
    int64_t ToUnixMilliseconds() const;

    DateTime AddDays(double value) const;
    DateTime AddHours(double value) const;
    DateTime AddMinutes(double value) const;
    DateTime AddSeconds(double value) const;
    DateTime AddMilliseconds(double value) const;
    /// The day is cut to the length of the month.
    DateTime AddMonths(int months) const;

    /// The invariant general form "MM/dd/yyyy HH:mm:ss".
    std::string ToString() const;
    /// Standard forms "o", "s", "u", "d", "t", "g", "G", "R", or custom ones made of d, M, y, H, h, m, s, f, t and
    /// quoted text.
    std::string ToString(std::string_view format) const;

    friend constexpr auto operator<=>(DateTime, DateTime) = default;
    friend DateTime operator+(DateTime a, TimeSpan b);
    friend DateTime operator-(DateTime a, TimeSpan b);
    friend TimeSpan operator-(DateTime a, DateTime b);

private:
    int64_t ticks = 0;
};

}  // namespace Engine
