#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Time.h"

/// Writes numbers, times and lists in the words of a culture such as "de" or "zh-Hans". Digits are always 0 to 9.
namespace Engine {

enum class TimeUnit { Second, Minute, Hour, Day, Week };

struct HumanizeOptions {
    /// Largest number of units to write. Units that are zero are left out and don't count.
    int precision = 1;
    TimeUnit largest = TimeUnit::Week;
    TimeUnit smallest = TimeUnit::Second;
    std::string_view separator = ", ";
    /// Writes "2d 5h" instead of "2 days 5 hours", for narrow places.
    bool abbreviated = false;
};

/// Returns a duration such as "2 days, 5 minutes", rounded down to the last unit that is written.
std::string Humanize(TimeSpan time, std::string_view culture, const HumanizeOptions& options = {});
/// Returns a count of one unit, such as "1.5 seconds".
std::string HumanizeUnit(double count, TimeUnit unit, std::string_view culture, bool abbreviated = false);
/// Returns the difference between time and now, such as "2 months ago", "yesterday" or "in 3 hours".
std::string HumanizeSince(DateTime time, DateTime now, std::string_view culture);
/// Returns a date in digits, such as "5/1/2024" or "01.05.2024".
std::string ShortDate(DateTime date, std::string_view culture);

/// Returns an invisible mark for languages that are written from right to left, otherwise an empty text. Put it before
/// texts without letters: digits, pictures and full stops have no direction of their own, and would run from the left.
std::string DirectionMark(std::string_view culture);
/// Returns a rank, such as "1st", "2." or "3º".
std::string Ordinal(int64_t number, std::string_view culture);
/// Returns a list such as "a, b, and c".
std::string HumanizeList(std::span<const std::string> items, std::string_view culture);
/// Returns a Roman numeral for 1 to 3999. Other numbers stay in digits.
std::string ToRoman(int number);

}  // namespace Engine
