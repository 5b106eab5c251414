/*
 * Does the arithmetic, parsing and formatting of time spans and dates. Both types hold one int64_t
 * count of ticks of 100 ns: a TimeSpan can be negative, while a DateTime lies between 0 and
 * MaxTicks and is in UTC. Parsing goes through the Take functions, which remove what they
 * recognise from the front of a string_view; whatever is left at the end makes the text invalid.
 * Formatting goes through ApplyCustomFormat, which finds the runs of letters and lets each type
 * write its own. Calculations that leave the range throw, and Parse returns nullopt for text it
 * can't accept.
 */
#include "engine/base/Time.h"

#include <chrono>
#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

namespace Engine {
namespace {

// The index is the month minus 1. The first three letters also serve as the short names, both when
// writing and in TakeDate, so they must stay distinct.
constexpr const char* MonthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
// DayOfWeek() is the index, so the week has to start with Sunday here.
constexpr const char* DayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

int64_t TicksOf(double value, double ticksPerUnit) {
    double ticks = std::round(value * ticksPerUnit);  // 0.3 days must be 7:12 h, not one tick less
    // The limit is 2^63, the first value too large for int64_t, hence >= above but < below, where
    // -2^63 still fits. NaN needs its own test, as comparisons with it are false. The cast would
    // be undefined for any of these.
    if (std::isnan(ticks) || ticks >= 9.2233720368547758e18 || ticks < -9.2233720368547758e18) {
        throw std::overflow_error("TimeSpan: out of range");
    }
    return int64_t(ticks);
}

struct CalendarDate {
    int year, month, day;
};

// Returns the day that contains the ticks. Division rounds towards zero, so for times before 1970
// almost a day is subtracted first to round down: one tick before the epoch gives day -1, which is
// 31 December 1969, not day 0.
std::chrono::sys_days Days(int64_t ticks) {
    using namespace std::chrono;
    return sys_days(
        days((ticks - DateTime::UnixEpochTicks - (ticks < DateTime::UnixEpochTicks ? TimeSpan::TicksPerDay - 1 : 0)) /
             TimeSpan::TicksPerDay));
}

CalendarDate DateOf(int64_t ticks) {
    std::chrono::year_month_day date(Days(ticks));
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))};
}

/// Reads a whole number with min to max digits. Returns false if there are fewer.
bool TakeNumber(std::string_view& text, int min, int max, int64_t& number) {
    int digits = 0;
    number = 0;
    while (digits < max && size_t(digits) < text.size() && text[size_t(digits)] >= '0' && text[size_t(digits)] <= '9') {
        number = number * 10 + (text[size_t(digits)] - '0');
        ++digits;
    }
    text.remove_prefix(size_t(digits));
    return digits >= min;
}

bool Take(std::string_view& text, char expected) {
    if (text.empty() || text.front() != expected) return false;
    text.remove_prefix(1);
    return true;
}

/// Reads a fraction of a second. Digits after the seventh are ignored.
bool TakeFraction(std::string_view& text, int64_t& ticks) {
    int digits = 0;
    ticks = 0;
    while (!text.empty() && text.front() >= '0' && text.front() <= '9') {
        if (digits < 7) ticks = ticks * 10 + (text.front() - '0');
        ++digits;
        text.remove_prefix(1);
    }
    // Fills up to seven digits, since a tick is the seventh decimal place: ".5" is multiplied by
    // 10 six times and gives 5,000,000 ticks, half a second.
    for (int i = digits; i < 7; ++i) ticks *= 10;
    return digits > 0;
}

std::string_view Trimmed(std::string_view text) {
    while (!text.empty() && text.front() <= ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() <= ' ') text.remove_suffix(1);
    return text;
}

/// Applies a custom format. Calls writeRun for each run of the same letter, and copies quoted, escaped and all other
/// text.
template <class WriteRun>
std::string ApplyCustomFormat(std::string_view format, WriteRun writeRun) {
    std::string out;
    for (size_t i = 0; i < format.size();) {
        char c = format[i];
        if (c == '\\') {
            // A backslash at the very end has nothing to escape and is dropped.
            if (i + 1 < format.size()) out += format[i + 1];
            i += 2;
        } else if (c == '\'' || c == '"') {
            size_t end = format.find(c, i + 1);
            // Without a closing quote, the rest of the format is copied as text.
            out += format.substr(i + 1, end == format.npos ? end : end - i - 1);
            i = end == format.npos ? format.size() : end + 1;
        } else if (c == '%') {
            ++i;
        } else {
            size_t end = i;
            while (end < format.size() && format[end] == c) ++end;
            // The callback returns false for characters it doesn't know, such as ":" or "/", and
            // these are copied as they are.
            if (!writeRun(out, c, int(end - i))) out.append(end - i, c);
            i = end;
        }
    }
    return out;
}

/// Writes the first count digits of the fraction of a second. If optional is true, leaves out zeros at the end, and the
/// decimal point if nothing remains.
void WriteFraction(std::string& out, int64_t ticks, int count, bool optional) {
    std::string digits = fmt::format("{:07}", ticks % TimeSpan::TicksPerSecond).substr(0, size_t(count));
    if (optional) {
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        // For "ss.FFF" at a full second, the point is already in out and has to be taken back.
        if (digits.empty() && !out.empty() && out.back() == '.') out.pop_back();
    }
    out += digits;
}

}  // namespace

// Adds up the parts without holding each to its usual range, so 90 minutes equal 1 hour and 30
// minutes.
TimeSpan::TimeSpan(int days, int hours, int minutes, int seconds, int milliseconds) {
    __int128 sum = __int128(days) * TicksPerDay + hours * TicksPerHour + minutes * TicksPerMinute +
                   seconds * TicksPerSecond + milliseconds * TicksPerMillisecond;
    if (sum > INT64_MAX || sum < INT64_MIN) throw std::overflow_error("TimeSpan: out of range");
    ticks = int64_t(sum);
}

// Like the other From functions, rounds to the nearest tick and throws overflow_error for NaN and
// for values that don't fit.
TimeSpan TimeSpan::FromDays(double value) {
    return TimeSpan(TicksOf(value, TicksPerDay));
}
TimeSpan TimeSpan::FromHours(double value) {
    return TimeSpan(TicksOf(value, TicksPerHour));
}
TimeSpan TimeSpan::FromMinutes(double value) {
    return TimeSpan(TicksOf(value, TicksPerMinute));
}
TimeSpan TimeSpan::FromSeconds(double value) {
    return TimeSpan(TicksOf(value, TicksPerSecond));
}
TimeSpan TimeSpan::FromMilliseconds(double value) {
    return TimeSpan(TicksOf(value, TicksPerMillisecond));
}

// Throws for the smallest span, whose positive counterpart is one tick too large for int64_t.
TimeSpan TimeSpan::Duration() const {
    return ticks < 0 ? -*this : *this;
}

// Reads "[-]days", "[-]hours:minutes[:seconds]" or "[-]days.hours:minutes[:seconds]", the longer
// forms with an optional fraction. What the first number means is known only after looking at what
// follows it: "5" is 5 days, "5:30" is 5 hours and 30 minutes, and "5.06:30" is 5 days, 6 hours
// and 30 minutes.
std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    text = Trimmed(text);
    bool negative = Take(text, '-');
    int64_t first = 0, days = 0, hours = 0, minutes = 0, seconds = 0, fraction = 0;
    if (!TakeNumber(text, 1, 8, first)) return std::nullopt;
    if (text.empty()) {
        days = first;
    } else {
        if (Take(text, '.')) {
            days = first;
            if (!TakeNumber(text, 1, 2, hours)) return std::nullopt;
        } else {
            hours = first;
        }
        if (!Take(text, ':') || !TakeNumber(text, 1, 2, minutes)) return std::nullopt;
        if (Take(text, ':') && !TakeNumber(text, 1, 2, seconds)) return std::nullopt;
        if (Take(text, '.') && !TakeFraction(text, fraction)) return std::nullopt;
    }
    // An int64_t holds a little more than 10,675,199 days of ticks. Stopping one day earlier
    // leaves room for the time of day, so the sum below can't overflow.
    if (!text.empty() || hours > 23 || minutes > 59 || seconds > 59 || days > 10'675'198) return std::nullopt;
    int64_t ticks =
        days * TicksPerDay + hours * TicksPerHour + minutes * TicksPerMinute + seconds * TicksPerSecond + fraction;
    return TimeSpan(negative ? -ticks : ticks);
}

std::string TimeSpan::ToString() const {
    // Negating as an unsigned number also works for INT64_MIN, whose absolute value doesn't fit
    // into int64_t.
    uint64_t rest = ticks < 0 ? uint64_t(0) - uint64_t(ticks) : uint64_t(ticks);
    uint64_t days = rest / TicksPerDay, fraction = rest % TicksPerSecond;
    std::string text = ticks < 0 ? "-" : "";
    // Days and fraction appear only if they aren't zero: 36 hours give "1.12:00:00", and half a
    // second gives "00:00:00.5000000".
    if (days) text += fmt::format("{}.", days);
    text += fmt::format("{:02}:{:02}:{:02}", rest / TicksPerHour % 24, rest / TicksPerMinute % 60,
                        rest / TicksPerSecond % 60);
    if (fraction) text += fmt::format(".{:07}", fraction);
    return text;
}

std::string TimeSpan::ToString(std::string_view format) const {
    if (format.empty() || format == "c" || format == "t" || format == "T") return ToString();
    // Custom formats write the absolute value, without a sign. Duration would throw for INT64_MIN,
    // so the largest span stands in for it, which is one tick shorter.
    TimeSpan positive = ticks == INT64_MIN ? MaxValue() : Duration();
    return ApplyCustomFormat(format, [&](std::string& out, char letter, int count) {
        switch (letter) {
            case 'd':
                // The length of the run is the minimum width: 5 days are "5" for "d" and "05" for
                // "dd", and 12 days are "12" for both.
                out += fmt::format("{:0{}}", positive.Days(), count);
                return true;
            case 'h':
                out += fmt::format("{:0{}}", positive.Hours(), count);
                return true;
            case 'm':
                out += fmt::format("{:0{}}", positive.Minutes(), count);
                return true;
            case 's':
                out += fmt::format("{:0{}}", positive.Seconds(), count);
                return true;
            case 'f':
                WriteFraction(out, positive.ticks, count, false);
                return true;
            case 'F':
                WriteFraction(out, positive.ticks, count, true);
                return true;
            default:
                return false;
        }
    });
}

TimeSpan operator+(TimeSpan a, TimeSpan b) {
    int64_t sum;
    if (__builtin_add_overflow(a.ticks, b.ticks, &sum)) throw std::overflow_error("TimeSpan: out of range");
    return TimeSpan(sum);
}

TimeSpan operator-(TimeSpan a, TimeSpan b) {
    int64_t difference;
    if (__builtin_sub_overflow(a.ticks, b.ticks, &difference)) throw std::overflow_error("TimeSpan: out of range");
    return TimeSpan(difference);
}

TimeSpan operator-(TimeSpan a) {
    // Subtracting from zero reuses the overflow check of the operator above.
    return TimeSpan() - a;
}
TimeSpan operator*(TimeSpan a, double factor) {
    // Goes through double, which can't represent each single tick beyond 2^53, about 28 years. The
    // result is rounded to a whole tick.
    return TimeSpan(TicksOf(double(a.ticks), factor));
}

// The operators and FromUnix end here, so this check is what keeps their results in range.
DateTime::DateTime(int64_t ticks) : ticks(ticks) {
    if (ticks < 0 || ticks > MaxTicks) throw std::out_of_range("DateTime: out of range");
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    using namespace std::chrono;
    year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    // date.ok() knows the lengths of the months: 30 February fails, and 29 February passes only in
    // leap years. A leap second, written as second 60, isn't accepted.
    bool valid = year >= 1 && year <= 9999 && date.ok() && hour >= 0 && hour < 24 && minute >= 0 && minute < 60 &&
                 second >= 0 && second < 60 && millisecond >= 0 && millisecond < 1000;
    if (!valid) throw std::out_of_range("DateTime: no such date or time");
    ticks = UnixEpochTicks + int64_t(sys_days(date).time_since_epoch().count()) * TimeSpan::TicksPerDay +
            TimeSpan(0, hour, minute, second, millisecond).Ticks();
}

namespace {
DateTime FromUnix(int64_t count, int64_t ticksPerUnit) {
    int64_t ticks;
    // Large counts would already overflow in the multiplication, before the range check of
    // DateTime could see them.
    if (__builtin_mul_overflow(count, ticksPerUnit, &ticks)) throw std::out_of_range("DateTime: out of range");
    return DateTime::UnixEpoch() + TimeSpan(ticks);
}
}  // namespace

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
    return FromUnix(seconds, TimeSpan::TicksPerSecond);
}
DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
    return FromUnix(milliseconds, TimeSpan::TicksPerMillisecond);
}

DateTime DateTime::SystemNow() {
    using namespace std::chrono;
    return DateTime(UnixEpochTicks + duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count() / 100);
}

namespace {
// The time of day as TakeTime reads it. The fraction is in ticks; parts missing from the text stay
// 0.
struct CalendarTime {
    int64_t hour = 0, minute = 0, second = 0, fraction = 0;
};

/// Reads "2024-05-01", "5/1/2024" or "Wed, 01 May 2024".
bool TakeDate(std::string_view& text, int64_t& year, int64_t& month, int64_t& day) {
    // The position of the punctuation tells the forms apart: a comma after three letters, a slash
    // after one or two digits, otherwise hyphens.
    if (text.size() > 4 && text[3] == ',') {
        // Skips the name of the weekday, the comma and the space; the date follows from the other
        // parts. The test for more than 4 characters makes this possible.
        text.remove_prefix(5);
        if (!TakeNumber(text, 1, 2, day) || !Take(text, ' ')) return false;
        // Ends with 13 if no name fits. Upper and lower case must match.
        for (month = 1; month <= 12 && !text.starts_with(std::string_view(MonthNames[month - 1]).substr(0, 3));)
            ++month;
        if (month > 12) return false;
        text.remove_prefix(3);
        return Take(text, ' ') && TakeNumber(text, 4, 4, year);
    }
    if (text.size() > 2 && (text[1] == '/' || text[2] == '/')) {
        // The month comes first, so "5/1/2024" is 1 May.
        return TakeNumber(text, 1, 2, month) && Take(text, '/') && TakeNumber(text, 1, 2, day) && Take(text, '/') &&
               TakeNumber(text, 4, 4, year);
    }
    return TakeNumber(text, 4, 4, year) && Take(text, '-') && TakeNumber(text, 1, 2, month) && Take(text, '-') &&
           TakeNumber(text, 1, 2, day);
}

/// Reads "12:00[:00[.5]][ PM]".
bool TakeTime(std::string_view& text, CalendarTime& time) {
    if (!TakeNumber(text, 1, 2, time.hour) || !Take(text, ':') || !TakeNumber(text, 2, 2, time.minute)) return false;
    if (Take(text, ':')) {
        if (!TakeNumber(text, 2, 2, time.second)) return false;
        if (Take(text, '.') && !TakeFraction(text, time.fraction)) return false;
    }
    text = Trimmed(text);
    // Setting bit 32 turns an ASCII capital into a small letter, so "PM" and "pm" both work.
    if (text.size() == 2 && (text[1] | 32) == 'm') {
        bool afternoon = (text[0] | 32) == 'p';
        if ((!afternoon && (text[0] | 32) != 'a') || time.hour < 1 || time.hour > 12) return false;
        // 12 counts as 0 here: 12 AM becomes 0, 12 PM becomes 12 and 3 PM becomes 15.
        time.hour = time.hour % 12 + (afternoon ? 12 : 0);
        // Leaves nothing for TakeOffset, so a time with AM or PM is in UTC.
        text = {};
    }
    return true;
}

/// Reads "Z", "GMT", "+02:00" or "-0230". Nothing also means UTC.
bool TakeOffset(std::string_view& text, TimeSpan& offset) {
    if (text == "Z" || text == "GMT") text = {};
    if (text.empty()) return true;
    bool behind = Take(text, '-');
    int64_t hours = 0, minutes = 0;
    if ((!behind && !Take(text, '+')) || !TakeNumber(text, 2, 2, hours)) return false;
    // The result doesn't matter, because the colon is optional.
    Take(text, ':');
    if (!text.empty() && !TakeNumber(text, 2, 2, minutes)) return false;
    if (hours > 14 || minutes > 59) return false;
    offset = TimeSpan(0, int(hours), int(minutes), 0) * (behind ? -1 : 1);
    return true;
}
}  // namespace

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    text = Trimmed(text);
    int64_t year = 0, month = 0, day = 0;
    CalendarTime time;
    TimeSpan offset;
    if (!TakeDate(text, year, month, day)) return std::nullopt;
    // A date alone is valid and means midnight UTC.
    if (Take(text, 'T') || Take(text, ' ')) {
        if (!TakeTime(text, time) || !TakeOffset(text, offset)) return std::nullopt;
    }
    if (!text.empty()) return std::nullopt;
    try {
        // The constructor takes nothing finer than milliseconds, so the fraction is added as
        // ticks. Subtracting the offset leads to UTC: 12:00+02:00 is 10:00.
        return DateTime(int(year), int(month), int(day), int(time.hour), int(time.minute), int(time.second)) +
               TimeSpan(time.fraction) - offset;
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
}

int DateTime::Year() const {
    return DateOf(ticks).year;
}
int DateTime::Month() const {
    return DateOf(ticks).month;
}
int DateTime::Day() const {
    return DateOf(ticks).day;
}
int64_t DateTime::ToUnixSeconds() const {
    // Divides before subtracting. Ticks aren't negative, so this rounds down on both sides of
    // 1970: half a second before the epoch gives -1, not 0.
    return ticks / TimeSpan::TicksPerSecond - UnixEpochTicks / TimeSpan::TicksPerSecond;
}
int64_t DateTime::ToUnixMilliseconds() const {
    return ticks / TimeSpan::TicksPerMillisecond - UnixEpochTicks / TimeSpan::TicksPerMillisecond;
}

// This and the next four functions round to whole ticks and throw if the result leaves the range.
DateTime DateTime::AddDays(double value) const {
    return *this + TimeSpan::FromDays(value);
}
DateTime DateTime::AddHours(double value) const {
    return *this + TimeSpan::FromHours(value);
}
DateTime DateTime::AddMinutes(double value) const {
    return *this + TimeSpan::FromMinutes(value);
}
DateTime DateTime::AddSeconds(double value) const {
    return *this + TimeSpan::FromSeconds(value);
}
DateTime DateTime::AddMilliseconds(double value) const {
    return *this + TimeSpan::FromMilliseconds(value);
}

DateTime DateTime::AddMonths(int months) const {
    auto [year, month, day] = DateOf(ticks);
    // Counts months from year 0, so January of year 1 is 12 and December 9999 is 119,999, which
    // gives the limits below. Example: January 2024 plus 1 is 2024 * 12 + 0 + 1 = 24,289; divided
    // by 12, that is 2024 with remainder 1, so February.
    int64_t all = int64_t(year) * 12 + month - 1 + months;
    if (all < 12 || all >= 120'000) throw std::out_of_range("DateTime: out of range");
    using namespace std::chrono;
    auto last = unsigned(year_month_day_last(std::chrono::year(int(all / 12)),
                                             month_day_last(std::chrono::month(unsigned(all % 12 + 1))))
                             .day());
    // A day that the new month lacks becomes its last day: 31 January 2024 plus one month is 29
    // February. Going back a month then gives 29 January, not the 31st.
    return DateTime(int(all / 12), int(all % 12 + 1), std::min(day, int(last))) + TimeOfDay();
}

std::string DateTime::ToString() const {
    return ToString("MM/dd/yyyy HH:mm:ss");
}

std::string DateTime::ToString(std::string_view format) const {
    // A single letter names a standard format, and an empty format means 'G'. Letters not listed
    // here end up in the default case too.
    if (format.size() <= 1) {
        switch (format.empty() ? 'G' : format[0]) {
            case 'o':
            case 'O':
                // T and Z aren't format letters, so they are copied. With seven digits of the
                // fraction, Parse gets back the exact ticks.
                format = "yyyy-MM-ddTHH:mm:ss.fffffffZ";
                break;
            case 's':
                format = "yyyy-MM-ddTHH:mm:ss";
                break;
            case 'u':
                format = "yyyy-MM-dd HH:mm:ssZ";
                break;
            case 'd':
                format = "MM/dd/yyyy";
                break;
            case 'D':
                format = "dddd, dd MMMM yyyy";
                break;
            case 't':
                format = "HH:mm";
                break;
            case 'T':
                format = "HH:mm:ss";
                break;
            case 'g':
                format = "MM/dd/yyyy HH:mm";
                break;
            case 'R':
            case 'r':
                // GMT needs quotes, because the M would be replaced by the month.
                format = "ddd, dd MMM yyyy HH:mm:ss 'GMT'";
                break;
            default:
                format = "MM/dd/yyyy HH:mm:ss";
                break;
        }
    }
    CalendarDate date = DateOf(ticks);
    return ApplyCustomFormat(format, [&](std::string& out, char letter, int count) {
        switch (letter) {
            case 'y':
                // Up to two letters give the year within its century, so 2024 is "24" for "yy" but
                // "2024" for "yyyy".
                out += count <= 2 ? fmt::format("{:0{}}", date.year % 100, count)
                                  : fmt::format("{:0{}}", date.year, count);
                return true;
            case 'M':
                if (count >= 4)
                    out += MonthNames[date.month - 1];
                else if (count == 3)
                    out += std::string_view(MonthNames[date.month - 1]).substr(0, 3);
                else
                    out += fmt::format("{:0{}}", date.month, count);
                return true;
            case 'd':
                if (count >= 4)
                    out += DayNames[DayOfWeek()];
                else if (count == 3)
                    out += std::string_view(DayNames[DayOfWeek()]).substr(0, 3);
                else
                    out += fmt::format("{:0{}}", date.day, count);
                return true;
            case 'H':
                out += fmt::format("{:0{}}", Hour(), std::min(count, 2));
                return true;
            case 'h':
                // Maps 0 to 12, 12 to 12 and 13 to 1, as a 12-hour clock shows them.
                out += fmt::format("{:0{}}", (Hour() + 11) % 12 + 1, std::min(count, 2));
                return true;
            case 'm':
                out += fmt::format("{:0{}}", Minute(), std::min(count, 2));
                return true;
            case 's':
                out += fmt::format("{:0{}}", Second(), std::min(count, 2));
                return true;
            case 't':
                // A single "t" writes just "A" or "P".
                out += std::string_view(Hour() < 12 ? "AM" : "PM").substr(0, size_t(std::min(count, 2)));
                return true;
            case 'f':
                WriteFraction(out, ticks, std::min(count, 7), false);
                return true;
            case 'F':
                WriteFraction(out, ticks, std::min(count, 7), true);
                return true;
            default:
                return false;
        }
    });
}

DateTime operator+(DateTime a, TimeSpan b) {
    int64_t sum;
    // Throws out_of_range, unlike the operators of TimeSpan, and Parse depends on that type.
    if (__builtin_add_overflow(a.ticks, b.Ticks(), &sum)) throw std::out_of_range("DateTime: out of range");
    return DateTime(sum);
}

DateTime operator-(DateTime a, TimeSpan b) {
    int64_t difference;
    if (__builtin_sub_overflow(a.ticks, b.Ticks(), &difference)) throw std::out_of_range("DateTime: out of range");
    return DateTime(difference);
}

TimeSpan operator-(DateTime a, DateTime b) {
    // Can't overflow, since neither count is negative.
    return TimeSpan(a.ticks - b.ticks);
}

}  // namespace Engine
