#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Format.h"
#include "engine/base/Time.h"

namespace Stratolance {

struct Reward;

/// Formats numbers, times and rewards for the player, by the rules of the selected language.
namespace FormatUtils {

/// Code of the selected language, such as "en". Its rules apply to all texts below.
std::string LocalCultureInfo();

// Numbers
/// Returns "1,234,567".
std::string FormatInteger(Engine::FormatValue value);
/// Rounds to at most the given number of decimals: 2.50 becomes "2.5" and 3.0 becomes "3".
std::string FormatDecimal(Engine::FormatValue value, int digitsBeyondDecimalPoint);
/// 1,600 becomes "2k" without decimals, "1.60k" with two, and "1.6k" if ignoreZerosToTheRight is set. With roundToFloor
/// decimals are rounded down, so that the text never shows more than the value.
std::string FormatPowerOfThousandIntegerShort(int64_t value, int numberOfDecimalPlaces = 0,
                                              bool ignoreZerosToTheRight = false, bool roundToFloor = false);
/// Returns "1k - 2k" for two texts. In languages that are read from right to left, the first one stands on the right.
std::string FormatRange(const std::string& from, const std::string& to, const std::string& separator = " - ");
/// Rounds up and adds no percent sign: 0.125 becomes "13".
std::string DecimalToPercentage(double value);
/// Returns an empty text for 0.
std::string DecimalToRoman(int number);
std::string NumberToTextHyphenWhenZero(int64_t value);
std::string HonorScoreWithIcon(int64_t honorScore);
/// Subtracts a cent, so that 5 becomes "$4.99".
std::string GetIapPrice(double priceInUsd);
/// Returns "1st" for 1.
std::string GetAbbreviatedOrdinal(int value);

// Times
/// Write the time with one to four units: "2 days", "2 days 5 hours" and so on.
std::string TimeSpanShortest(Engine::TimeSpan time);
std::string TimeSpanShort(Engine::TimeSpan time);
std::string TimeSpanLong(Engine::TimeSpan time);
std::string TimeSpanLongest(Engine::TimeSpan time);
/// Hours, minutes and seconds, such as "26:05:07".
std::string TimeSpanNumeric(Engine::TimeSpan time);
/// Minutes and seconds, such as "10:05".
std::string MatchDurationInSecondsToMinutesAndSecondsString(int seconds);
/// Returns "1.5 seconds" for 1.5.
std::string AddSecondsAbbreviation(double value);
std::string AddMinutesAbbreviation(double value);
/// FormatDay writes day and month, "06/14" or "14.06."; FormatDate adds the year.
std::string FormatDay(Engine::DateTime date);
std::string FormatDate(Engine::DateTime date);
Engine::DateTime UnixToDateTime(int64_t unixTimestamp, bool convertToLocalTime = false);

// Texts
std::string FirstCharToUpper(std::string_view text);
/// Replaces "__PLAYER_ID__" and "__LANGUAGE__" in the link.
std::string ParseLink(std::string_view link, std::string_view playerId, std::string_view language);
/// Lists the reward in one line, such as "items x3", with an icon before each amount of currency.
std::string ParseRewardsString(const Reward& reward, int questPoints = 0);
/// Returns "a, b, and c".
std::string FormatInline(const std::vector<std::string>& items);

}  // namespace FormatUtils
}  // namespace Stratolance
