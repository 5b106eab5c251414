#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Format.h"
#include "engine/base/Time.h"

namespace Stratolance {

struct Reward;

/// Turns numbers, times and rewards into texts for the player, written as the selected language does.
namespace FormatUtils {

/// Of the selected language; numbers and humanized texts are written by its rules.
std::string LocalCultureInfo();

// Numbers
/// "1,234,567"
std::string FormatInteger(Engine::FormatValue value);
/// At most so many decimals: 2.50 is "2.5", 3.0 is "3".
std::string FormatDecimal(Engine::FormatValue value, int digitsBeyondDecimalPoint);
/// 1,600 is "2k" without decimals, and "1.6k" or "1.60k" with some. Never more than is there with roundToFloor.
std::string FormatPowerOfThousandIntegerShort(int64_t value, int numberOfDecimalPlaces = 0,
                                              bool ignoreZerosToTheRight = false, bool roundToFloor = false);
/// Rounded up: 0.125 is "13".
std::string DecimalToPercentage(double value);
/// Empty for 0.
std::string DecimalToRoman(int number);
std::string NumberToTextHyphenWhenZero(int64_t value);
std::string HonorScoreWithIcon(int64_t honorScore);
/// A cent below the price: "$4.99".
std::string GetIapPrice(double priceInUsd);
/// "1st"
std::string GetAbbreviatedOrdinal(int value);

// Times
/// "2 days", "2 days 5 hours" and so on: one to four units.
std::string TimeSpanShortest(Engine::TimeSpan time);
std::string TimeSpanShort(Engine::TimeSpan time);
std::string TimeSpanLong(Engine::TimeSpan time);
std::string TimeSpanLongest(Engine::TimeSpan time);
/// "26:05:07"
std::string TimeSpanNumeric(Engine::TimeSpan time);
/// "10:05"
std::string MatchDurationInSecondsToMinutesAndSecondsString(int seconds);
/// "1.5 seconds"
std::string AddSecondsAbbreviation(double value);
std::string AddMinutesAbbreviation(double value);
/// Day and month, "06/14" or "14.06.", and with the year.
std::string FormatDay(Engine::DateTime date);
std::string FormatDate(Engine::DateTime date);
Engine::DateTime UnixToDateTime(int64_t unixTimestamp, bool convertToLocalTime = false);

// Texts
std::string FirstCharToUpper(std::string_view text);
/// Puts the player's id and language where the link has "__PLAYER_ID__" and "__LANGUAGE__".
std::string ParseLink(std::string_view link, std::string_view playerId, std::string_view language);
/// "items x3 ♦50 …" in one line.
std::string ParseRewardsString(const Reward& reward, int questPoints = 0);
/// "a, b, and c"
std::string FormatInline(const std::vector<std::string>& items);

}  // namespace FormatUtils
}  // namespace Stratolance
