#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Time.h"

namespace Stratolance {

/// A length of time as configuration writes it: a number of seconds, or numbers with the units y, M, w, d, h, m, s and
/// t (100 ns), such as "1d12h". A month has 30 days, a year 365.
class Duration {
public:
    constexpr Duration() = default;
    constexpr explicit Duration(Engine::TimeSpan value) : value(value) {}
    constexpr operator Engine::TimeSpan() const { return value; }
    constexpr Engine::TimeSpan ToTimeSpan() const { return value; }

    std::string ToString() const { return value.ToString(); }
    /// Whole years of 365 days.
    int AmountOfYears() const;

    friend constexpr auto operator<=>(Duration, Duration) = default;

private:
    Engine::TimeSpan value;
};

namespace TimeSpanHelper {
/// Adds up the first number of each unit, in any order. Throws std::invalid_argument for a text without a number, for a
/// unit without one and for numbers out of range.
Engine::TimeSpan ParseDuration(std::string_view format);
}  // namespace TimeSpanHelper

namespace TimeUtils {
inline Engine::DateTime ToMidnight(Engine::DateTime date) {
    return date.Date();
}
/// "01/31/2024"
std::string ToDateString(int64_t epochSeconds);
}  // namespace TimeUtils

}  // namespace Stratolance

template <>
struct Engine::JsonForm<Stratolance::Duration> {
    static constexpr ValueKind Kind = ValueKind::Text;
    static void Read(const Json& json, Stratolance::Duration& value, JsonReader& reader);
    static Json Write(const Stratolance::Duration& value, const JsonWriter&);
};
