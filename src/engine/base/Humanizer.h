#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Time.h"

/// Numbers, times and lists in words, as people of a culture ("de", "zh-Hans") write them. Digits are always 0 to 9.
namespace Engine {

enum class TimeUnit { Second, Minute, Hour, Day, Week };

struct HumanizeOptions {
    /// How many units at most; those that are zero are left out.
    int precision = 1;
    TimeUnit largest = TimeUnit::Week;
    TimeUnit smallest = TimeUnit::Second;
    std::string_view separator = ", ";
    /// "2d 5h", for narrow places.
    bool abbreviated = false;
};

/// "2 days 5 minutes"; what is left below the last unit is cut off.
std::string Humanize(TimeSpan time, std::string_view culture, const HumanizeOptions& options = {});
/// "1.5 seconds"
std::string HumanizeUnit(double count, TimeUnit unit, std::string_view culture, bool abbreviated = false);
/// "2 months ago", "yesterday", "in 3 hours"
std::string HumanizeSince(DateTime time, DateTime now, std::string_view culture);
/// "5/1/2024", "01.05.2024"
std::string ShortDate(DateTime date, std::string_view culture);

/// "1st", "2.", "3º"
std::string Ordinal(int64_t number, std::string_view culture);
/// "a, b, and c"
std::string HumanizeList(std::span<const std::string> items, std::string_view culture);
/// I, II, III, … up to 3999; other numbers in digits.
std::string ToRoman(int number);

}  // namespace Engine
