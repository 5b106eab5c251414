/*
 * Turns numbers, times, dates and rewards into text for the player. Functions that depend on the
 * language ask LocalCultureInfo on each call and keep no result, so a change of language shows as
 * soon as a text is built again. Numbers go through LocalNumbers, dates through LocalDates and
 * spans of time through InWords, so a rule changed in one of these helpers changes all texts built
 * on it. Texts that mix numbers and marks get a direction mark for languages read from right to
 * left.
 */
#include "core/utilities/FormatUtils.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/utilities/TextUtils.h"
#include "data/economy/Reward.h"
#include "engine/base/Humanizer.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

using Engine::FormatValue;
using Engine::TimeSpan;

namespace {

const Engine::NumberCulture& LocalNumbers() {
    return Engine::NumberCulture::Of(FormatUtils::LocalCultureInfo());
}

// precision is the number of units at most, so 1 gives "2 days" and 2 gives "2 days 5 hours". Days
// are set as the largest unit, which keeps long times from turning into weeks or months.
std::string InWords(TimeSpan time, int precision) {
    const std::string language = FormatUtils::LocalCultureInfo();
    // Arabic joins every part by "and", which is written together with the next word.
    const char* separator = language.starts_with("ar") ? " و" : " ";
    return Engine::Humanize(time, language,
                            {.precision = precision, .largest = Engine::TimeUnit::Day, .separator = separator});
}

/// Formats of days and dates by language. The last entry is for all other languages.
struct DateForms {
    // Compared as a prefix, so "de" also covers a code such as "de-AT".
    std::string_view language;
    const char *day, *date;
};

const DateForms& LocalDates() {
    static constexpr DateForms All[] = {{"en", "MM/dd", "MM/dd/yyyy"},      {"de", "dd.MM.", "dd.MM.yyyy"},
                                        {"ro", "dd.MM", "dd.MM.yyyy"},      {"ru", "dd.MM", "dd.MM.yyyy"},
                                        {"tr", "dd.MM", "dd.MM.yyyy"},      {"uk", "dd.MM", "dd.MM.yyyy"},
                                        {"ja", "MM/dd", "yyyy/MM/dd"},      {"zh", "MM/dd", "yyyy/MM/dd"},
                                        {"ko", "MM. dd.", "yyyy. MM. dd."}, {"", "dd/MM", "dd/MM/yyyy"}};
    const std::string language = FormatUtils::LocalCultureInfo();
    // The search stops before the last entry. If no language matches, find_if returns the end of
    // its range, which is that last entry, so the result can be dereferenced in any case. French,
    // for example, gets "dd/MM".
    return *std::find_if(std::begin(All), std::end(All) - 1,
                         [&](const DateForms& forms) { return language.starts_with(forms.language); });
}

// The space at the end separates this amount from the next part in ParseRewardsString.
std::string WithIcon(const char* icon, int64_t amount) {
    return TextUtils::GetIconMesh(icon) + " " + FormatUtils::FormatInteger(amount) + " ";
}

}  // namespace

std::string FormatUtils::LocalCultureInfo() {
    const LocalizationManager* manager = LocalizationManager::Instance();
    // Without a manager, texts follow the English rules instead of failing.
    return manager ? manager->SelectedLanguage() : "en";
}

std::string FormatUtils::FormatInteger(FormatValue value) {
    return value.ToString("N0", LocalNumbers());
}

// Each '#' is a decimal that disappears if it is zero: 2 digits give the form "0.##". Zero or
// fewer digits give "0", a whole number.
std::string FormatUtils::FormatDecimal(FormatValue value, int digitsBeyondDecimalPoint) {
    return value.ToString(
        digitsBeyondDecimalPoint < 1 ? "0" : "0." + std::string(size_t(digitsBeyondDecimalPoint), '#'), LocalNumbers());
}

std::string FormatUtils::FormatPowerOfThousandIntegerShort(int64_t value, int numberOfDecimalPlaces,
                                                           bool ignoreZerosToTheRight, bool roundToFloor) {
    // Zero would otherwise become "0.00" with two decimals.
    if (value == 0) return "0";
    constexpr const char* Suffixes[] = {"", "k", "M", "B", "T"};
    int power = 0;
    int64_t unit = 1;
    // Finds the largest unit that leaves at least 1 before the decimal point: 1,234,567 passes
    // 1,000 and stops at 1,000,000, so power is 2 and the suffix "M". The limit of 4 keeps power
    // inside Suffixes and unit at 10^12 or less, so it can't overflow. Larger values just get more
    // digits before the "T".
    for (; value / unit >= 1000 && power < 4; ++power) unit *= 1000;
    // Cuts off what lies below the last visible decimal, because formatting would round it up.
    // With one decimal, 1,999 has the unit 1,000 and the lastDigit 100; it becomes 1,900 and shows
    // as "1.9k" rather than "2.0k". lastDigit stops at 1, so the remainder is never taken by zero
    // and values below 1,000 stay as they are.
    if (roundToFloor && numberOfDecimalPlaces > 0) {
        int64_t lastDigit = unit;
        for (int i = 0; i < numberOfDecimalPlaces && lastDigit > 1; ++i) lastDigit /= 10;
        value -= value % lastDigit;
    }
    std::string digits = std::to_string(numberOfDecimalPlaces);
    // For two decimals the forms are "0.##", which drops zeros at the end, and "F2", which keeps
    // them.
    std::string form = numberOfDecimalPlaces < 1 ? "N0"
                       : ignoreZerosToTheRight   ? "0." + std::string(size_t(numberOfDecimalPlaces), '#')
                                                 : "F" + digits;
    return FormatValue(double(value) / double(unit)).ToString(form, LocalNumbers()) + Suffixes[power];
}

std::string FormatUtils::FormatRange(const std::string& from, const std::string& to, const std::string& separator) {
    // The second text needs a mark, too: in "1k - 2k", the letters would otherwise keep the numbers from left to right.
    const std::string mark = Engine::DirectionMark(LocalCultureInfo());
    return mark + from + separator + mark + to;
}

std::string FormatUtils::FormatDay(Engine::DateTime date) {
    return date.ToString(LocalDates().day);
}

std::string FormatUtils::FormatDate(Engine::DateTime date) {
    return date.ToString(LocalDates().date);
}

std::string FormatUtils::DecimalToPercentage(double value) {
    // Binary fractions can land just above a whole number: 0.07 * 100 gives slightly more than 7,
    // which ceil would turn into 8. Subtracting the tolerance first keeps it at 7.
    constexpr double Tolerance = 0.00001;
    return std::to_string(Engine::Saturate<int>(std::ceil(value * 100 - Tolerance)));
}

std::string FormatUtils::DecimalToRoman(int number) {
    // Roman numerals have no zero, so it is caught before the conversion.
    return number == 0 ? "" : Engine::ToRoman(number);
}

std::string FormatUtils::NumberToTextHyphenWhenZero(int64_t value) {
    return value == 0 ? "-" : std::to_string(value);
}

std::string FormatUtils::HonorScoreWithIcon(int64_t honorScore) {
    return TextUtils::GetIconMesh(TextUtils::IconHonor) + " " + FormatInteger(honorScore);
}

std::string FormatUtils::GetIapPrice(double priceInUsd) {
    // The culture is fixed, because the amount is in US dollars whatever language the player has
    // selected.
    return FormatValue(priceInUsd - 0.01).ToString("C2", Engine::NumberCulture::Of("en-US"));
}

std::string FormatUtils::GetAbbreviatedOrdinal(int value) {
    return Engine::Ordinal(value, LocalCultureInfo());
}

std::string FormatUtils::TimeSpanShortest(TimeSpan time) {
    return InWords(time, 1);
}
std::string FormatUtils::TimeSpanShort(TimeSpan time) {
    return InWords(time, 2);
}
std::string FormatUtils::TimeSpanLong(TimeSpan time) {
    return InWords(time, 3);
}
std::string FormatUtils::TimeSpanLongest(TimeSpan time) {
    return InWords(time, 4);
}

std::string FormatUtils::TimeSpanNumeric(TimeSpan time) {
    // Uses the total hours, so that days are not lost: 1 day and 2 hours count as 26.
    return Engine::Format("{0:00}:{1:00}:{2:00}", int64_t(time.TotalHours()), time.Minutes(), time.Seconds());
}

std::string FormatUtils::MatchDurationInSecondsToMinutesAndSecondsString(int seconds) {
    // There is no field for hours, so the minutes go on beyond 59: 3,725 seconds become "62:05".
    return Engine::Format("{0:00}:{1:00}", seconds / 60, seconds % 60);
}

std::string FormatUtils::AddSecondsAbbreviation(double value) {
    return Engine::HumanizeUnit(value, Engine::TimeUnit::Second, LocalCultureInfo());
}
std::string FormatUtils::AddMinutesAbbreviation(double value) {
    return Engine::HumanizeUnit(value, Engine::TimeUnit::Minute, LocalCultureInfo());
}

Engine::DateTime FormatUtils::UnixToDateTime(int64_t unixTimestamp, bool convertToLocalTime) {
    Engine::DateTime date = Engine::DateTime::FromUnixSeconds(unixTimestamp);
    // The offset is asked for the date itself and not for the present moment, since daylight
    // saving time may differ between the two.
    return convertToLocalTime ? date + Engine::World::Current().Time().LocalOffset(date) : date;
}

std::string FormatUtils::FirstCharToUpper(std::string_view text) {
    return Engine::FirstToUpper(text);
}

std::string FormatUtils::ParseLink(std::string_view link, std::string_view playerId, std::string_view language) {
    return Engine::Replace(Engine::Replace(link, "__PLAYER_ID__", playerId), "__LANGUAGE__", language);
}

std::string FormatUtils::ParseRewardsString(const Reward& reward, int questPoints) {
    // A paint job counts as one item and a consumable as its amount: two paint jobs and a
    // consumable with the amount 3 give "x5".
    int64_t items = int64_t(reward.paintJobs.size());
    for (auto& consumable : reward.consumables) items += consumable.amount;
    int64_t shards = 0;
    // All new currencies share one generic icon, so their amounts are added up.
    for (auto& [currency, amount] : reward.currency.newCurrencies) shards += amount;

    std::string text;
    if (!reward.consumables.empty() || !reward.paintJobs.empty()) {
        text += LocalizationManager::GetLocalizedString("items") + " x" + FormatInteger(items) + " ";
    }
    if (reward.currency.hard > 0) text += WithIcon(TextUtils::IconHard, reward.currency.hard);
    if (reward.currency.soft > 0) text += WithIcon(TextUtils::IconSoft, reward.currency.soft);
    if (!reward.currency.newCurrencies.empty()) text += WithIcon(TextUtils::GenericRareShard, shards);
    if (questPoints >= 1) text += TextUtils::GetIconMesh(TextUtils::IconScore) + " " + std::to_string(questPoints);
    // An empty reward stays an empty text without a mark, so that callers can test it with
    // empty().
    return text.empty() ? text : Engine::DirectionMark(LocalCultureInfo()) + text;
}

std::string FormatUtils::FormatInline(const std::vector<std::string>& items) {
    return Engine::HumanizeList(items, LocalCultureInfo());
}

}  // namespace Stratolance
