/*
 * Checks how durations are read from text and JSON, and how schedules turn a start, a length and
 * an optional period into instances. Schedules are asked either about a time passed to them or
 * about the fixture's clock, which a test sets before calling the methods without a time argument.
 * Many checks sit exactly on a boundary, one second or one tick apart, because they fix which end
 * of an interval is included.
 */
#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/time/RepeatableLiveOpsInfo.h"

using namespace Stratolance;
using Engine::DateTime;
using Engine::TimeSpan;

TEST(Duration, ParsesSecondsAndNumbersWithUnits) {
    auto seconds = [](const char* text) { return TimeSpanHelper::ParseDuration(text).TotalSeconds(); };
    EXPECT_EQ(seconds("007"), 7);
    EXPECT_EQ(seconds("1d 12h"), 36 * 3600);
    EXPECT_EQ(seconds("12h1d"), 36 * 3600);
    // A repeated unit is not added up, so this is one hour and not two.
    EXPECT_EQ(seconds("1h1h"), 3600);
    // The sign is dropped when a unit follows, although "-5" without a unit is refused below.
    EXPECT_EQ(seconds("-5m"), 300);
    EXPECT_EQ(seconds("1m30s"), 90);
    // Case matters here: a capital M is a month of 30 days, while a small one is a minute.
    EXPECT_EQ(seconds("1M"), 30 * 86400);
    EXPECT_EQ(seconds("2147483647"), 2147483647);
    EXPECT_EQ(TimeSpanHelper::ParseDuration("10t").Ticks(), 10);
    // Refused are fractions, unknown or spelt-out units, a space before the unit, and values that
    // do not fit: 2147483647 is the largest 32-bit number, so one more fails, and so does that
    // many years.
    for (const char* text : {"", "1.5", "-5", "abc", "30ms", "5 m", "10days", "2147483648", "2147483647y"}) {
        EXPECT_THROW(TimeSpanHelper::ParseDuration(text), std::invalid_argument) << text;
    }
}

TEST(Duration, KnowsTextsThatAreNotReadAsTheyLook) {
    // These texts have a fraction before a unit, a repeated unit, a capital letter that changes
    // the meaning, or a last number without a unit.
    for (const char* text : {"1.5d", "1,5d", ".5d", "1h1h", "1H30m", "2Min", "1d12"}) {
        EXPECT_TRUE(TimeSpanHelper::IsMisleading(text)) << text;
    }
    // "4.5" is not misleading because parsing refuses it outright instead of reading it as
    // something else.
    for (const char* text : {"3600", "4.5", "2d", "1d12h", "12h 1d", "1d, 12h", "1y2M3w4d5h6m7s8t", "30min", "1hour"}) {
        EXPECT_FALSE(TimeSpanHelper::IsMisleading(text)) << text;
    }
}

TEST(Duration, ReadsNumbersAndTextsFromJson) {
    // A number with a decimal point is accepted as long as it is whole; 1.5 is refused below.
    for (const char* json : {"3600", "3600.0", "\"1h\"", "\"3600\""}) {
        EXPECT_EQ(Engine::FromJson<Duration>(std::string_view(json)).ToString(), "01:00:00") << json;
    }
    EXPECT_THROW(Engine::FromJson<Duration>(std::string_view("1.5")), Engine::JsonError);
    // The seven ticks are far below a second, so the round trip proves that the JSON text loses no
    // precision.
    Duration odd(TimeSpanHelper::ParseDuration("400d5h7t"));
    EXPECT_EQ(Engine::FromJson<Duration>(Engine::ToJson(odd)), odd);
    EXPECT_EQ(odd.AmountOfYears(), 1);
    // Twelve months are 12 * 30 = 360 days, which is short of a year.
    EXPECT_EQ(Duration(TimeSpanHelper::ParseDuration("12M")).AmountOfYears(), 0);
    EXPECT_EQ(TimeUtils::ToDateString(86400), "01/02/1970");
}

namespace {

class ScheduleTest : public DataTest {
protected:
    // The type parameter lets a test choose the kind of event. A null period leaves repeatAfter
    // unset, which makes the event happen once.
    template <class Schedule = RepeatableLiveOpsInfo>
    static Schedule Repeating(DateTime start, const char* duration, const char* repeatAfter) {
        Schedule schedule;
        schedule.startDateUnix = start.ToUnixSeconds();
        schedule.duration = Duration(TimeSpanHelper::ParseDuration(duration));
        if (repeatAfter) schedule.repeatAfter = Duration(TimeSpanHelper::ParseDuration(repeatAfter));
        return schedule;
    }

    const DateTime start{2023, 6, 1};
};

}  // namespace

TEST_F(ScheduleTest, RunsOnceWithoutAPeriod) {
    auto once = Repeating(start, "1h", nullptr);
    EXPECT_FALSE(once.IsActive(start.AddSeconds(-1)));
    EXPECT_TRUE(once.IsActive(start));
    // The start belongs to the event and the end does not: second 3599 is the last one of an hour.
    EXPECT_TRUE(once.IsActive(start.AddSeconds(3599)));
    EXPECT_FALSE(once.IsActive(start.AddSeconds(3600)));
    EXPECT_TRUE(once.IsActive(start.AddDays(900), true));
    EXPECT_EQ(once.GetInstanceNumber(start.AddDays(900)), 0);
}

TEST_F(ScheduleTest, ReturnsTheNextInstanceInTheLastTenthOfAPeriod) {
    auto weekly = Repeating<RepeatableRushLiveOps>(start, "2d", "7d");
    // Nine tenths of 7 days are 6.3 days. At that very moment the old instance still counts, and a
    // second later the next one does, although it starts only on day 7 and is not active yet.
    DateTime tenth = start + TimeSpan(int64_t(6.3 * TimeSpan::TicksPerDay));
    EXPECT_EQ(weekly.GetInstanceNumber(tenth), 0);
    EXPECT_EQ(weekly.GetStartDate(tenth), start);
    EXPECT_EQ(weekly.GetInstanceNumber(tenth.AddSeconds(1)), 1);
    EXPECT_EQ(weekly.GetStartDate(tenth.AddSeconds(1)), start.AddDays(7));
    EXPECT_FALSE(weekly.IsActive(tenth.AddSeconds(1)));
    EXPECT_TRUE(weekly.IsActive(start.AddDays(8)));
    SetTime(tenth);
    EXPECT_FALSE(weekly.CanNotifyStart());
    SetTime(tenth.AddSeconds(1));
    EXPECT_TRUE(weekly.CanNotifyStart());

    // Three days before the start is less than a period and gives 0, while ten days give -1. The
    // start date does not go back before the first start in either case.
    EXPECT_EQ(weekly.GetInstanceNumber(start.AddDays(-3)), 0);
    EXPECT_EQ(weekly.GetInstanceNumber(start.AddDays(-10)), -1);
    EXPECT_EQ(weekly.GetStartDate(start.AddDays(-10)), start);
}

TEST_F(ScheduleTest, CountsLongPeriodsInCalendarYears) {
    auto yearly = Repeating(start, "10d", "400d");
    // 400 days count as one calendar year, so the next start is 1 June again and not 400 days
    // later, on 5 July.
    EXPECT_EQ(yearly.GetStartDate(DateTime(2024, 3, 1)), DateTime(2024, 6, 1));
    EXPECT_FALSE(yearly.IsActive(DateTime(2024, 3, 1)));
    EXPECT_TRUE(yearly.IsActive(DateTime(2024, 6, 1)));
    auto biennial = Repeating(DateTime(2020, 2, 29), "10d", "730d");
    // From 2020 to 2023 are three years, which hold one whole period of two. That leads to 2022,
    // where 29 February does not exist and becomes the 28th.
    EXPECT_EQ(biennial.GetInstanceNumber(DateTime(2023, 7, 1)), 1);
    EXPECT_EQ(biennial.GetStartDate(DateTime(2023, 7, 1)), DateTime(2022, 2, 28));
    auto christmas = Repeating(DateTime(2023, 12, 24), "14d", "1y");
    // The instance that began on 24 December 2024 lasts 14 days, until 7 January 2025. It must
    // stay active across the new year, even though the calendar year has changed.
    EXPECT_TRUE(christmas.IsActive(DateTime(2025, 1, 6)));
    EXPECT_FALSE(christmas.IsActive(DateTime(2025, 1, 7)));
    EXPECT_EQ(christmas.GetStartDate(DateTime(2025, 1, 7)), DateTime(2025, 12, 24));
}

TEST_F(ScheduleTest, RepairsPeriodsWithoutALength) {
    RepeatableLiveOpsInfo schedule = Repeating(start, "0", "0");
    schedule.Repair("Event x");
    // One error is for the duration and one for the period.
    EXPECT_EQ(Errors().size(), 2u);
    EXPECT_EQ(schedule.GetInstanceNumber(start.AddDays(9)), 0);
    EXPECT_FALSE(schedule.IsActive(start));
}

TEST_F(ScheduleTest, ReportsEventsThatStartAgainBeforeTheyEnd) {
    // Only periods shorter than the four days are reported. An event that starts again at the
    // moment it ends is allowed, and "1M" is a month, unlike "1m".
    for (const char* period : {"1m", "3d", "4d", "1M"}) Repeating(start, "4d", period).Repair(period);
    EXPECT_THAT(Errors(), testing::ElementsAre(testing::StartsWith("1m starts again before it ends"),
                                               testing::StartsWith("3d starts again before it ends")));
}

TEST_F(ScheduleTest, ValidityDependsOnTheKindOfEvent) {
    RepeatableRushLiveOps rush;
    rush.startUnix = 5;
    EXPECT_FALSE(rush.IsValid());
    // The check is not virtual: through a reference to the base, the same object is judged by the
    // base's rule.
    EXPECT_TRUE(static_cast<RepeatableLiveOpsInfo&>(rush).IsValid());
    EXPECT_EQ(rush.GetStartUnix(), 5);
}

TEST_F(ScheduleTest, ACupLeavesTimeToClaimItsRewards) {
    auto cup = Repeating<RepeatableStratoCupLiveOps>(start, "2d", "7d");
    cup.startingDuration = 3600;
    cup.claimDuration = 86400;
    cup.remindAfter = 86400;
    cup.remindClaimAfter = 3600;
    DateTime end = start.AddDays(2);

    SetTime(start.AddSeconds(-3600));
    EXPECT_TRUE(cup.IsStarting());
    EXPECT_TRUE(cup.CanNotifyEnd());
    SetTime(end);
    // Claiming excludes both of its limits: it is closed at the end itself, open one tick later,
    // and closed again exactly one day after the end.
    EXPECT_FALSE(cup.CanClaim());
    EXPECT_TRUE(cup.CanNotifyClaimEnd());
    SetTime(end + TimeSpan(1));
    EXPECT_TRUE(cup.CanClaim());
    EXPECT_FALSE(cup.CanNotifyClaimStart());
    SetTime(end.AddDays(1));
    EXPECT_FALSE(cup.CanClaim());
}

TEST_F(ScheduleTest, SupportsPeriodsThatHappenOnce) {
    TimePeriodInfo period;
    EXPECT_FALSE(period.IsValid());
    period.startUnix = Now;
    period.endUnix = Now - 5;  // The end lies before the start, so the duration counts.
    period.duration = 100;
    period.startingDuration = 10;
    period.remindAfter = 50;
    period.claimDuration = 20;
    SetTime(Now - 10);
    // The starting phase includes its first moment, which is 10 seconds before the start.
    EXPECT_TRUE(period.IsStarting() && period.CanNotifyStart() && period.CanNotifyEnd());
    SetTime(Now);
    EXPECT_TRUE(period.IsAvailable() && !period.IsStarting());
    SetTime(Now + 100);
    // The event lasts until Now + 100 and its rewards until Now + 120. Unlike the cup above, it
    // can be claimed at the very moment it ends.
    EXPECT_TRUE(period.IsExpired() && period.CanClaim());
    SetTime(Now + 120);
    EXPECT_FALSE(period.CanClaim());
}
