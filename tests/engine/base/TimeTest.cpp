/*
 * Checks dates and durations against fixed values, counted in ticks of 100 nanoseconds. The tests
 * share no state and can run in any order. Dates report bad input with out_of_range, durations
 * with overflow_error, and both parsers answer unreadable text with an empty optional.
 */
#include "engine/base/Time.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Time, CalculatesWithCalendarDates) {
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), DateTime::UnixEpochTicks);
    EXPECT_EQ(DateTime::MaxValue().ToString("o"), "9999-12-31T23:59:59.9999999Z");
    EXPECT_EQ(DateTime::MinValue().ToString("s"), "0001-01-01T00:00:00");
    EXPECT_EQ(DateTime(1969, 12, 31, 23, 59, 59).ToUnixSeconds(), -1);
    // This is 0.001 seconds before the epoch, which has to round down to -1. Cutting off the
    // fraction would give 0, the second of the epoch itself.
    EXPECT_EQ(DateTime(1969, 12, 31, 23, 59, 59, 999).ToUnixSeconds(), -1);
    EXPECT_EQ(DateTime(1600, 2, 29, 12).ToString("dddd, d MMMM yyyy, h tt"), "Tuesday, 29 February 1600, 12 PM");
    EXPECT_EQ(DateTime(2024, 1, 31).AddMonths(1), DateTime(2024, 2, 29));
    // Fourteen months before January 2024 is November 2022. It has 30 days, so day 31 is clamped
    // to 30, and the hour is kept.
    EXPECT_EQ(DateTime(2024, 1, 31, 5).AddMonths(-14), DateTime(2022, 11, 30, 5));
    EXPECT_EQ(DateTime(2024, 5, 1).AddDays(0.3).ToString("T"), "07:12:00");
    EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).Year(), 1969);

    EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
    EXPECT_THROW(DateTime(2023, 1, 1, 24), std::out_of_range);
    EXPECT_THROW(DateTime::MaxValue().AddDays(1), std::out_of_range);
    EXPECT_THROW(DateTime::FromUnixSeconds(INT64_MAX), std::out_of_range);
    EXPECT_THROW(DateTime(9999, 12, 1).AddMonths(1), std::out_of_range);
    EXPECT_THROW(DateTime(2024, 1, 1).AddMonths(INT_MAX), std::out_of_range);
}

TEST(Time, ParsesDates) {
    DateTime noon(2024, 5, 1, 12);
    // Offsets are subtracted to reach UTC: 22:30 on 30 April at -13:30 is 36:00 of that day, thus
    // noon on 1 May. Texts without a zone count as UTC, and slashes mean month first. An eighth
    // decimal is cut off, not rounded: .12345678 gives 1,234,567 ticks. The date in year 1 is
    // refused because its UTC time lies an hour before the smallest date.
    const std::pair<const char*, std::optional<DateTime>> cases[] = {
        {"2024-05-01T12:00:00Z", noon},
        {"2024-05-01T14:00:00.0000000+02:00", noon},
        {"2024-04-30 22:30-1330", noon},
        {" 05/01/2024 12:00:00 ", noon},
        {"5/1/2024 12:00:00 PM", noon},
        {"5/1/2024 12:00 am", DateTime(2024, 5, 1)},
        {"Wed, 01 May 2024 12:00:00 GMT", noon},
        {"2024-05-01", DateTime(2024, 5, 1)},
        {"2024-05-01T00:00:00.12345678Z", DateTime(2024, 5, 1) + TimeSpan(1'234'567)},
        {"", std::nullopt},
        {"2024-13-01", std::nullopt},
        {"2024-02-30T00:00:00Z", std::nullopt},
        {"2024-05-01T12:00:00Zjunk", std::nullopt},
        {"2024-05-01T12:", std::nullopt},
        {"2024-05-01T13:00 PM", std::nullopt},
        {"0001-01-01T00:00:00+01:00", std::nullopt},
        {"soon", std::nullopt},
    };
    for (auto& [text, date] : cases) EXPECT_EQ(DateTime::Parse(text), date) << text;
    for (auto form : {"o", "s", "u", "G", "R"}) {
        EXPECT_EQ(DateTime::Parse(noon.ToString(form)), noon) << noon.ToString(form);
    }
}

TEST(Time, FormatsAndParsesDurations) {
    EXPECT_EQ(TimeSpan(3, 4, 5, 6, 7).ToString(), "3.04:05:06.0070000");
    EXPECT_EQ((-TimeSpan(0, 26, 0, 0)).ToString(), "-1.02:00:00");
    // The smallest value has no positive counterpart in 64 bits, so formatting can't simply negate
    // it.
    EXPECT_EQ(TimeSpan::MinValue().ToString(), "-10675199.02:48:05.4775808");
    EXPECT_EQ(TimeSpan(1, 2, 3, 4).ToString("d\\.hh\\:mm"), "1.02:03");
    EXPECT_EQ(TimeSpan::FromSeconds(12.34).ToString("ss\\.ff"), "12.34");
    for (auto text : {"3.04:05:06.0070000", "-1.02:00:00", "00:00:00.5000000", "10675198.23:59:59"}) {
        auto span = TimeSpan::Parse(text);
        ASSERT_TRUE(span) << text;
        EXPECT_EQ(span->ToString(), text);
    }
    EXPECT_EQ(TimeSpan::Parse("10:30"), TimeSpan(0, 10, 30, 0));
    EXPECT_EQ(TimeSpan::Parse("7"), TimeSpan(7, 0, 0, 0));
    for (auto text : {"", "-", "1:2:3:4", "24:00", "1.5", "10:60", "99999999"})
        EXPECT_FALSE(TimeSpan::Parse(text)) << text;
}

TEST(Time, ThrowsIfADurationIsOutOfRange) {
    EXPECT_EQ(TimeSpan::FromDays(0.3), TimeSpan(0, 7, 12, 0)) << "no ticks are lost by binary fractions";
    EXPECT_EQ(TimeSpan::FromMilliseconds(-2.01).Ticks(), -20100);
    EXPECT_THROW(TimeSpan::FromDays(1e9), std::overflow_error);
    EXPECT_THROW(TimeSpan::FromSeconds(std::nan("")), std::overflow_error);
    EXPECT_THROW(TimeSpan(INT_MAX, 0, 0, 0), std::overflow_error);
    EXPECT_THROW(TimeSpan::MaxValue() + TimeSpan(1), std::overflow_error);
    EXPECT_THROW(-TimeSpan::MinValue(), std::overflow_error);
    // INT_MAX / 3600 is 596,523 days, and the hours are -596,523 * 24, so they cancel out and 5
    // seconds remain. Either part alone is over 51 billion seconds, too much for 32-bit
    // arithmetic.
    EXPECT_EQ(TimeSpan(INT_MAX / 3600, -INT_MAX / 3600 * 24, 0, 5), TimeSpan(0, 0, 0, 5));
}
