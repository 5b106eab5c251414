#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Time.h"

namespace Stratolance {

/// A duration as it is written in the configuration: a number of seconds, or numbers with the units y, M, w, d, h, m, s
/// and t (100 ns), such as "1d12h". A month has 30 days and a year has 365.
class Duration {
public:
    constexpr Duration() = default;
    constexpr explicit Duration(Engine::TimeSpan value) : value(value) {}
    constexpr operator Engine::TimeSpan() const { return value; }
    constexpr Engine::TimeSpan ToTimeSpan() const { return value; }

    std::string ToString() const { return value.ToString(); }
    /// Returns the number of whole years of 365 days.
    int AmountOfYears() const;

    friend constexpr auto operator<=>(Duration, Duration) = default;

private:
    Engine::TimeSpan value;
};

namespace TimeSpanHelper {
/// Parses a duration. Units can be in any order. If a unit occurs several times, only its first number is used. Throws
/// std::invalid_argument if there is no number, if a unit has no number, or if a number is out of range.
Engine::TimeSpan ParseDuration(std::string_view format);
/// Returns true if the duration isn't what it looks like: "1.5d" is five days, "1h1h" one hour, and "1Min" 30 days.
bool IsMisleading(std::string_view format);
}  // namespace TimeSpanHelper

namespace TimeUtils {
inline Engine::DateTime ToMidnight(Engine::DateTime date) {
    return date.Date();
}
/// Returns the date as text, such as "01/31/2024".
std::string ToDateString(int64_t epochSeconds);
}  // namespace TimeUtils

}  // namespace Stratolance

template <>
struct Engine::JsonForm<Stratolance::Duration> {
    static constexpr ValueKind Kind = ValueKind::Text;
    static void Read(const Json& json, Stratolance::Duration& value, JsonReader& reader);
    static Json Write(const Stratolance::Duration& value, const JsonWriter&);
};
