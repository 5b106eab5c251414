/*
 * Puts durations, dates, ranks and lists into words, mostly with ICU formatters that Cached
 * creates once per thread, culture and kind. Humanize splits a duration into units and passes them
 * to HumanizeUnit, which remembers the texts of small whole counts and leaves the wording to
 * FormatUnit. Without a formatter, the functions fall back to plainer output: English unit names,
 * a date in digits, a bare number or a comma-separated list. The caches are thread_local, so they
 * need no locks, and entries stay until the thread ends.
 */
#include "engine/base/Humanizer.h"

#include <cmath>
#include <cstdlib>
#include <map>
#include <memory>
#include <tuple>

#include <unicode/datefmt.h>
#include <unicode/listformatter.h>
#include <unicode/measfmt.h>
#include <unicode/measunit.h>
#include <unicode/measure.h>
#include <unicode/rbnf.h>
#include <unicode/reldatefmt.h>
#include <unicode/smpdtfmt.h>

#include "engine/base/Format.h"
#include "engine/base/IcuLocale.h"
#include "engine/base/Text.h"

namespace Engine {
namespace {

// An empty culture becomes English here, because LocaleOf would turn it into the root locale. The
// keyword "numbers=latn" makes ICU write 0 to 9 even where a language has digits of its own.
icu::Locale WesternDigits(std::string_view culture) {
    icu::Locale locale = LocaleOf(culture.empty() ? "en" : culture);
    UErrorCode status = U_ZERO_ERROR;
    locale.setKeywordValue("numbers", "latn", status);
    return locale;
}

/// Returns ICU's formatter for a culture; null if it has none. Formatters are cached, because they are slow to create
/// and countdowns need them in every frame.
template <class Formatter, class Make>
Formatter* Cached(std::string_view culture, Make make) {
    // One map exists per pair of Formatter and Make. As a lambda has a type of its own, two
    // callers that want the same Formatter with different settings don't share entries. Passing
    // plain function pointers of one type instead would mix them up.
    thread_local std::map<std::string, std::unique_ptr<Formatter>, std::less<>> formatters;
    auto found = formatters.find(culture);
    if (found == formatters.end()) {
        UErrorCode status = U_ZERO_ERROR;
        std::unique_ptr<Formatter> made(make(WesternDigits(culture), status));
        // A failure is stored as null as well, so a culture without a formatter isn't tried again
        // in the next call.
        if (U_FAILURE(status)) made.reset();
        found = formatters.emplace(culture, std::move(made)).first;
    }
    // The cache keeps ownership. The pointer stays valid while other cultures are added, because
    // the map holds the formatter through a unique_ptr.
    return found->second.get();
}

std::string Utf8(const icu::UnicodeString& text) {
    std::string result;
    text.toUTF8String(result);
    return result;
}

// Indexed by int(TimeUnit), like EnglishNames below, so both must keep the order of the
// enumeration. Humanize also needs the sizes to rise, because it divides from the largest unit
// down.
constexpr int64_t TicksOfUnit[] = {TimeSpan::TicksPerSecond, TimeSpan::TicksPerMinute, TimeSpan::TicksPerHour,
                                   TimeSpan::TicksPerDay, 7 * TimeSpan::TicksPerDay};
constexpr const char* EnglishNames[] = {"second", "minute", "hour", "day", "week"};

// Returns a new object that the caller owns. Week is the default case, so a new TimeUnit would be
// written as weeks until it gets a case here.
icu::MeasureUnit* MakeUnit(TimeUnit unit, UErrorCode& status) {
    switch (unit) {
        case TimeUnit::Second:
            return icu::MeasureUnit::createSecond(status);
        case TimeUnit::Minute:
            return icu::MeasureUnit::createMinute(status);
        case TimeUnit::Hour:
            return icu::MeasureUnit::createHour(status);
        case TimeUnit::Day:
            return icu::MeasureUnit::createDay(status);
        default:
            return icu::MeasureUnit::createWeek(status);
    }
}

std::string FormatUnit(double count, TimeUnit unit, std::string_view culture, bool abbreviated) {
    const auto inWords = [](const icu::Locale& locale, UErrorCode& status) {
        return new icu::MeasureFormat(locale, UMEASFMT_WIDTH_WIDE, status);
    };
    const auto inLetters = [](const icu::Locale& locale, UErrorCode& status) {
        return new icu::MeasureFormat(locale, UMEASFMT_WIDTH_NARROW, status);
    };
    // The two lambdas differ in type, which gives the wide and the narrow formatters separate
    // caches.
    auto format =
        abbreviated ? Cached<icu::MeasureFormat>(culture, inLetters) : Cached<icu::MeasureFormat>(culture, inWords);
    UErrorCode status = U_ZERO_ERROR;
    icu::UnicodeString text;
    icu::FieldPosition position;
    if (format) {
        // Measure takes ownership of the unit, and Formattable that of the Measure, so nothing is
        // deleted here.
        icu::Formattable measure(new icu::Measure(icu::Formattable(count), MakeUnit(unit, status), status));
        format->format(measure, text, position, status);
        if (U_SUCCESS(status)) return Utf8(text);
    }
    return Format("{0} {1}", count, EnglishNames[int(unit)]);
}

}  // namespace

std::string HumanizeUnit(double count, TimeUnit unit, std::string_view culture, bool abbreviated) {
    // Whole numbers below 1000 are cached: countdowns write the same few in every frame, and ICU is slow.
    constexpr double Usual = 1000;
    // The condition is negated as a whole so that NaN, for which every comparison is false, goes
    // to FormatUnit too. What passes is a whole number from 0 to 999, which int holds exactly and
    // which limits the size of the cache.
    if (!(count >= 0 && count < Usual && count == std::floor(count)))
        return FormatUnit(count, unit, culture, abbreviated);
    using Key = std::tuple<int, TimeUnit, bool>;
    thread_local std::map<std::string, std::map<Key, std::string>, std::less<>> known;
    auto texts = known.find(culture);
    if (texts == known.end()) texts = known.emplace(culture, decltype(texts->second)()).first;
    // The first access inserts an empty text, which stands for "not formatted yet".
    std::string& text = texts->second[{int(count), unit, abbreviated}];
    if (text.empty()) text = FormatUnit(count, unit, culture, abbreviated);
    return text;
}

std::string Humanize(TimeSpan time, std::string_view culture, const HumanizeOptions& options) {
    // Drops the sign, so two hours ago and in two hours read the same. The subtraction is unsigned
    // because negating the smallest int64_t would overflow.
    uint64_t rest = time.Ticks() < 0 ? uint64_t(0) - uint64_t(time.Ticks()) : uint64_t(time.Ticks());
    std::vector<std::string> parts;
    // For 26 hours and 5 minutes with precision 2, weeks give 0 and are left out, days give 1 with
    // 2:05 left, and hours give 2. The 5 minutes are dropped because two parts exist: "1 day, 2
    // hours". If largest is Day, ten days stay ten days.
    for (int unit = int(options.largest); unit >= int(options.smallest); --unit) {
        uint64_t count = rest / uint64_t(TicksOfUnit[unit]);
        rest %= uint64_t(TicksOfUnit[unit]);
        if (count && int(parts.size()) < options.precision) {
            parts.push_back(HumanizeUnit(double(count), TimeUnit(unit), culture, options.abbreviated));
        }
    }
    // Reached for zero and for durations shorter than the smallest unit: 30 seconds with smallest
    // set to Minute give a count of 0 minutes.
    return parts.empty() ? HumanizeUnit(0, options.smallest, culture, options.abbreviated)
                         : Join(parts, options.separator);
}

std::string HumanizeSince(DateTime time, DateTime now, std::string_view culture) {
    // Negative if time is in the past. The sign is put back only when ICU is called, so that the
    // steps between work with the length.
    double seconds = (time - now).TotalSeconds();
    double length = std::abs(seconds), days = length / 86400;
    double count = length;
    URelativeDateTimeUnit unit = UDAT_REL_UNIT_SECOND;
    // Years start at 345 days, before 12 months of 29.5 days are full, so the month count ends at
    // 11. 345 / 365 is below 1, and max lifts it to one year; 28 days become one month in the same
    // way.
    if (days >= 345) {
        count = std::max(1.0, days / 365);
        unit = UDAT_REL_UNIT_YEAR;
    } else if (days >= 28) {
        count = std::max(1.0, days / 29.5);
        unit = UDAT_REL_UNIT_MONTH;
    } else if (days >= 1) {
        count = days;
        unit = UDAT_REL_UNIT_DAY;
    } else if (length >= 3600) {
        count = length / 3600;
        unit = UDAT_REL_UNIT_HOUR;
    } else if (length >= 60) {
        count = length / 60;
        unit = UDAT_REL_UNIT_MINUTE;
    }
    // Rounds the length down, not the signed value: 36 hours ago is 1.5 days, counted as 1 and not
    // as 2.
    count = std::floor(count);
    auto format = Cached<icu::RelativeDateTimeFormatter>(culture, [](const icu::Locale& locale, UErrorCode& status) {
        return new icu::RelativeDateTimeFormatter(locale, status);
    });
    if (!format) return time.ToString("d");
    UErrorCode status = U_ZERO_ERROR;
    icu::UnicodeString text;
    // Uses a word such as "now" or "yesterday" if the language has one.
    return Utf8(format->format(seconds < 0 ? -count : count, unit, text, status));
}

std::string ShortDate(DateTime date, std::string_view culture) {
    if (culture.empty()) return date.ToString("d");
    // Ignores the status because createDateInstance reports failure by returning null, which
    // Cached stores as it is.
    auto format = Cached<icu::DateFormat>(culture, [](const icu::Locale& locale, UErrorCode&) {
        icu::DateFormat* made = icu::DateFormat::createDateInstance(icu::DateFormat::kShort, locale);
        // Only SimpleDateFormat gives access to its pattern. "dd.MM.yy" becomes "dd.MM.y".
        // Patterns with "yyyy" must be skipped, because the replacement would shorten them to
        // "yy", which writes two digits.
        if (auto simple = dynamic_cast<icu::SimpleDateFormat*>(made)) {
            icu::UnicodeString pattern;
            simple->toPattern(pattern);
            if (pattern.indexOf("yyyy") < 0) pattern.findAndReplace("yy", "y");  // writes all digits of the year
            simple->applyPattern(pattern);
        }
        // ShortDate passes the time as Unix milliseconds. In the computer's own time zone, a date
        // at midnight could come out as the day before. The formatter takes ownership of the zone,
        // so it gets a clone of ICU's shared one.
        if (made) made->adoptTimeZone(icu::TimeZone::getGMT()->clone());
        return made;
    });
    if (!format) return date.ToString("d");
    icu::UnicodeString text;
    return Utf8(format->format(double(date.ToUnixMilliseconds()), text));
}

std::string DirectionMark(std::string_view culture) {
    return icu::Locale(std::string(culture).c_str()).isRightToLeft() ? "\u200F" : "";
}

std::string Ordinal(int64_t number, std::string_view culture) {
    // In these languages, ICU writes ordinals of a series ("number 3"). Ranks are written differently.
    if (culture.starts_with("ja")) return std::to_string(number) + "位";
    if (culture.starts_with("ko")) return std::to_string(number) + "위";
    if (culture.starts_with("zh")) return "第" + std::to_string(number) + "名";
    const std::string mark = DirectionMark(culture);
    // Newer versions of ICU write only the number.
    for (const char* language : {"ar", "ro", "ru", "uk"}) {
        if (culture.starts_with(language)) return mark + std::to_string(number) + ".";
    }
    auto format = Cached<icu::RuleBasedNumberFormat>(culture, [](const icu::Locale& locale, UErrorCode& status) {
        return new icu::RuleBasedNumberFormat(icu::URBNF_ORDINAL, locale, status);
    });
    if (!format) return std::to_string(number);
    icu::UnicodeString text;
    std::string ordinal = Utf8(format->format(number, text));
    // Ranks are written without group separators. A separator is removed only in front of a digit:
    // the German "1.234." becomes "1234." and keeps the full stop that marks the ordinal.
    const std::string& separator = NumberCulture::Of(culture.empty() ? "en" : culture).groupSeparator;
    for (char digit = '0'; digit <= '9'; ++digit) ordinal = Replace(ordinal, separator + digit, std::string(1, digit));
    return mark + ordinal;
}

std::string HumanizeList(std::span<const std::string> items, std::string_view culture) {
    auto format = Cached<icu::ListFormatter>(culture, [](const icu::Locale& locale, UErrorCode& status) {
        return icu::ListFormatter::createInstance(locale, status);
    });
    if (!format) return Join(items, ", ");
    // ICU takes a pointer and a count, so the converted texts must lie next to each other.
    std::vector<icu::UnicodeString> texts;
    for (auto& item : items) texts.push_back(icu::UnicodeString::fromUTF8(item));
    UErrorCode status = U_ZERO_ERROR;
    icu::UnicodeString text;
    return Utf8(format->format(texts.data(), int32_t(texts.size()), text, status));
}

std::string ToRoman(int number) {
    // Must stay sorted from large to small, with the pairs such as CM and IV in between, for the
    // loop to take the largest part that fits. 1994 gives M, then CM for 900, XC for 90 and IV for
    // 4: "MCMXCIV".
    constexpr std::pair<int, const char*> Parts[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                     {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                     {5, "V"},    {4, "IV"},   {1, "I"}};
    if (number < 1 || number > 3999) return std::to_string(number);
    std::string roman;
    for (auto& [value, letters] : Parts) {
        for (; number >= value; number -= value) roman += letters;
    }
    return roman;
}

}  // namespace Engine
