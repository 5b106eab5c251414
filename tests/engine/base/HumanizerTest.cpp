/*
 * Writes durations, elapsed times, dates, ordinals and lists as phrases in the language given by a
 * culture name. HumanizeOptions decides how many units a duration shows, which unit is the largest
 * and what separates them. HumanizeSince takes the current time as an argument, so the results
 * don't depend on the clock.
 */
#include "engine/base/Humanizer.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Humanizer, WritesDurations) {
    HumanizeOptions two{.precision = 2, .largest = TimeUnit::Day, .separator = " "};
    EXPECT_EQ(Humanize(TimeSpan(0, 0, 1, 30), "en", two), "1 minute 30 seconds");
    // Hours are zero and don't use up the precision of two, so minutes still appear and the 9
    // seconds are dropped.
    EXPECT_EQ(Humanize(TimeSpan(20, 0, 5, 9), "en", two), "20 days 5 minutes") << "units that are zero are skipped";
    // Without options one unit is shown and weeks are allowed. 20 days are 2 weeks and 6 days, and
    // the rest is cut off, not rounded.
    EXPECT_EQ(Humanize(TimeSpan(20, 0, 0, 0), "de"), "2 Wochen");
    EXPECT_EQ(Humanize(TimeSpan(), "en", two), "0 seconds");
    EXPECT_EQ(Humanize(TimeSpan(2, 23, 0, 0), "en", {.precision = 2, .separator = " ", .abbreviated = true}), "2d 23h");
    EXPECT_EQ(Humanize(TimeSpan(0, 0, 5, 0), "ru"), "5 минут");
    // French uses the singular below two, hence no plural at 1.5.
    EXPECT_EQ(HumanizeUnit(1.5, TimeUnit::Second, "fr"), "1,5\u00A0seconde");
    EXPECT_EQ(HumanizeUnit(13, TimeUnit::Hour, "ar"), "13 ساعة");
}

TEST(Humanizer, WritesHowLongAgoSomethingHappened) {
    DateTime now(2024, 5, 1);
    EXPECT_EQ(HumanizeSince(now, now, "en"), "now");
    // Parts of a unit are cut off, so 59.9 minutes don't become an hour.
    EXPECT_EQ(HumanizeSince(now.AddMinutes(-59.9), now, "en"), "59 minutes ago");
    EXPECT_EQ(HumanizeSince(now.AddHours(-25), now, "en"), "yesterday");
    EXPECT_EQ(HumanizeSince(now.AddDays(-65), now, "en"), "2 months ago");
    EXPECT_EQ(HumanizeSince(now.AddDays(-800), now, "es"), "hace 2 años");
    EXPECT_EQ(HumanizeSince(now.AddHours(3), now, "en"), "in 3 hours");
    EXPECT_EQ(ShortDate(DateTime(2024, 5, 1, 23), "en"), "5/1/2024");
    EXPECT_EQ(ShortDate(DateTime(2024, 5, 1), "de"), "01.05.2024");
    EXPECT_EQ(ShortDate(DateTime(2024, 5, 1), ""), "05/01/2024");
}

TEST(Humanizer, WritesOrdinalsListsAndNames) {
    EXPECT_EQ(Ordinal(1, "en") + Ordinal(12, "en") + Ordinal(1023, "en"), "1st12th1023rd");
    EXPECT_EQ(Ordinal(1003, "de"), "1003.");
    // The right-to-left mark in front keeps the full stop on the proper side of the digit.
    EXPECT_EQ(Ordinal(3, "ar"), "\u200F3.");
    EXPECT_EQ(Ordinal(2, "ja") + Ordinal(2, "ko-KR"), "2位2위");
    EXPECT_EQ(Ordinal(2, "zh-Hans") + Ordinal(2, "ro"), "第2名2.");
    EXPECT_EQ(Ordinal(2, "ru") + Ordinal(2, "uk"), "2.2.");
    std::string items[] = {"a", "b", "c"};
    EXPECT_EQ(HumanizeList(items, "en"), "a, b, and c");
    // The span passes just the first two items, and two items are joined without a comma.
    EXPECT_EQ(HumanizeList({items, 2}, "es"), "a y b");
    EXPECT_EQ(HumanizeList({items, 0}, "en"), "");
    EXPECT_EQ(ToRoman(1994), "MCMXCIV");
}
