/*
 * Converts durations between configuration text and ticks, and formats dates. Parsing and writing
 * share one table of units: ParseDuration looks up each unit in the text and adds up the products,
 * and Write splits ticks into units again. JsonForm connects both to JSON and reports text that
 * can't be parsed through the reader.
 */
#include "data/time/Duration.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/base/Format.h"

using Engine::TimeSpan;

namespace Stratolance {
namespace {

struct TimeSpanInfo {
    char abbreviation;
    int64_t ticks;
};
// Sorted from the largest unit to the smallest, which Write needs to split a value. Case matters:
// M is a month and m a minute.
constexpr TimeSpanInfo timeSpanInfos[] = {
    {'y', 365 * TimeSpan::TicksPerDay}, {'M', 30 * TimeSpan::TicksPerDay},
    {'w', 7 * TimeSpan::TicksPerDay},   {'d', TimeSpan::TicksPerDay},
    {'h', TimeSpan::TicksPerHour},      {'m', TimeSpan::TicksPerMinute},
    {'s', TimeSpan::TicksPerSecond},    {'t', 1},
};

constexpr bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

[[noreturn]] void Reject(std::string_view format) {
    throw std::invalid_argument("\"" + std::string(format) + "\" isn't a duration");
}

/// Returns the number in front of a unit. If the unit occurs several times, uses the first one with a number.
std::string_view DigitsBefore(std::string_view format, char unit) {
    for (size_t at = format.find(unit); at != format.npos; at = format.find(unit, at + 1)) {
        size_t begin = at;
        while (begin > 0 && IsDigit(format[begin - 1])) --begin;
        // No digits precede this occurrence, so the search goes on: for "h2h", the result is "2".
        if (begin < at) return format.substr(begin, at - begin);
    }
    return {};
}

}  // namespace

int Duration::AmountOfYears() const {
    return int(value.Ticks() / (365 * TimeSpan::TicksPerDay));
}

TimeSpan TimeSpanHelper::ParseDuration(std::string_view format) {
    int64_t sum = 0;
    auto add = [&](std::string_view digits, int64_t ticks) {
        int32_t number = 0;
        auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        int64_t term = 0;
        // Empty digits fail in from_chars, which is how a unit without a number gets rejected.
        // Numbers above 2147483647 fail too, as do products and sums beyond 64 bits.
        if (error != std::errc() || __builtin_mul_overflow(int64_t(number), ticks, &term) ||
            __builtin_add_overflow(sum, term, &sum)) {
            Reject(format);
        }
    };
    // This is also true for empty text, which add then rejects.
    if (std::all_of(format.begin(), format.end(), IsDigit)) {
        add(format, TimeSpan::TicksPerSecond);
        return TimeSpan(sum);
    }
    bool found = false;
    // Goes through the units, not the text, so "12h1d" and "1d12h" both give 36 hours.
    for (auto [unit, ticks] : timeSpanInfos) {
        if (format.find(unit) == format.npos) continue;
        add(DigitsBefore(format, unit), ticks);
        found = true;
    }
    if (!found) Reject(format);
    return TimeSpan(sum);
}

bool TimeSpanHelper::IsMisleading(std::string_view format) {
    const auto isInNumber = [](char c) { return IsDigit(c) || c == '.'; };
    ptrdiff_t used = 0;
    for (auto [unit, ticks] : timeSpanInfos) used += ptrdiff_t(DigitsBefore(format, unit).size());
    // Compares the digits that ParseDuration uses with all digits and points. "1.5d" has 3 such
    // characters, but only the 5 is used. A plain number of seconds uses none here and isn't
    // misleading.
    return used && (used < std::ranges::count_if(format, isInNumber) || format.find("Min") != format.npos);
}

std::string TimeUtils::ToDateString(int64_t epochSeconds) {
    return Engine::DateTime::FromUnixSeconds(epochSeconds).ToString("d");
}

}  // namespace Stratolance

namespace Engine {

void JsonForm<Stratolance::Duration>::Read(const Json& json, Stratolance::Duration& value, JsonReader& reader) {
    // A whole number becomes its digits and thus seconds. A fraction such as 1.5 has a point but
    // no unit, so ParseDuration rejects it.
    std::string text = json.is_string()         ? json.get<std::string>()
                       : json.is_number_float() ? FormatValue(json.get<double>()).ToString("R")
                                                : JsonText(json);
    try {
        value = Stratolance::Duration(Stratolance::TimeSpanHelper::ParseDuration(text));
    } catch (const std::invalid_argument& error) {
        reader.Fail(error.what());
    }
}

Json JsonForm<Stratolance::Duration>::Write(const Stratolance::Duration& value, const JsonWriter&) {
    int64_t left = value.ToTimeSpan().Ticks();
    std::string text;
    for (auto [unit, ticks] : Stratolance::timeSpanInfos) {
        // Years, months and weeks are never written, so 45 days become "45d". 36 hours become
        // "1d12h".
        if (unit == 'y' || unit == 'M' || unit == 'w' || left < ticks) continue;
        text += std::to_string(left / ticks) + unit;
        left %= ticks;
    }
    return text.empty() ? "0" : text;
}

}  // namespace Engine
