/*
 * Checks how counters, gauges and histograms gather values, how names and tags are normalized, and
 * what is refused with an exception or only logged. Take() hands over what was recorded since the
 * last call, so the order of recording and taking decides what a test sees. The logger writes to
 * the world's log lines, where the last test finds its warning.
 */
#include "platform/core/telemetry/PlatformMetrics.h"

#include <thread>

#include <gmock/gmock.h>

#include "support/LogLines.h"

using namespace Harrowen::Platform;

namespace {

struct PlatformMetricsTest : testing::Test {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    PlatformMetrics metrics{{{"platform", "Linux"}},
                            PlatformLogger(PlatformThreading(world), {}, [] { return LogIdentity(); })};
};

TEST_F(PlatformMetricsTest, CountsPerSetOfTagsSinceTheLastExport) {
    auto counter = metrics.CreateCounter("My Counter", "counts", "ms");
    // Equal tags share one data point, 2 + 3 = 5, and the count without tags gets a second one.
    counter->Add(2, {{"Game-Version", "1.2 Beta"}});
    counter->Add(3, {{"Game-Version", "1.2 Beta"}});
    counter->Add(1);
    auto metric = counter->Take();
    ASSERT_TRUE(metric);
    EXPECT_EQ(metric->Name, "my_counter_ms");
    EXPECT_EQ(metric->Unit, "ms");
    ASSERT_EQ(metric->DataPoints.size(), 2u);
    EXPECT_EQ(metric->DataPoints[0].Value, 5);
    EXPECT_EQ(metric->DataPoints[0].Attributes, (MetricTags{{"platform", "linux"}, {"game-version", "1.2_beta"}}));
    // Nothing was added since the last call, so there is nothing to export. A new instrument
    // differs: its first Take() gives a metric without data points.
    EXPECT_FALSE(counter->Take());
    auto unused = metrics.CreateCounter("unused");
    EXPECT_TRUE(unused->Take().value().DataPoints.empty());
    EXPECT_FALSE(unused->Take());

    auto gauge = metrics.CreateGauge("gauge");
    gauge->Set(4);
    gauge->Set(7);
    EXPECT_EQ(gauge->Take()->DataPoints.at(0).Value, 7);
}

TEST_F(PlatformMetricsTest, CanBeUsedOnThreadsOfTheGame) {
    const auto before = Engine::DateTime::SystemNow();
    // The tag value is one character too long, so this thread also goes through the code that logs
    // a warning.
    std::thread([this] { metrics.CreateCounter("shots")->Add(2, {{"a", std::string(200, 'b')}}); }).join();
    const MetricPoint point = metrics.CreateCounter("shots")->Take()->DataPoints.at(0);
    EXPECT_EQ(point.Value, 2);
    EXPECT_GE(point.TimeUnixNano, before.ToUnixMilliseconds() * 1'000'000);
}

TEST_F(PlatformMetricsTest, SortsObservationsIntoBuckets) {
    // Bounds may come unsorted. An upper bound belongs to its bucket: 5 falls into the first, 7
    // and 10 into the second, 11 into the third.
    auto histogram = metrics.CreateHistogram("times", "", "", {}, {10, 5});
    for (double value : {5, 7, 10, 11}) histogram->Observe(value);
    MetricPoint point = histogram->Take()->DataPoints.at(0);
    EXPECT_THAT(point.BucketCounts, testing::ElementsAre(1, 2, 1));
    EXPECT_EQ(point.Count, 4);
    EXPECT_EQ(point.Sum, 33);
    EXPECT_EQ(point.Min, 5);
    EXPECT_EQ(point.Max, 11);
}

TEST_F(PlatformMetricsTest, DistinguishesNamesAndTags) {
    auto counter = metrics.CreateCounter("x");
    EXPECT_EQ(metrics.CreateCounter("x"), counter);
    EXPECT_THROW(metrics.CreateGauge("x"), std::invalid_argument);
    EXPECT_THROW(metrics.CreateCounter("y", "", "", {{"platform", "mine"}}), std::invalid_argument);
    EXPECT_THROW(counter->Add(1, {{"platform", "mine"}}), std::invalid_argument);
    EXPECT_TRUE(counter->Take().value().DataPoints.empty());

    // 199 characters are accepted and 200 are not, so c is dropped while a and platform remain.
    counter->Add(1, {{"a", std::string(199, 'b')}, {"c", std::string(200, 'd')}});
    EXPECT_EQ(counter->Take()->DataPoints.at(0).Attributes.size(), 2u);
    // Each UTF-16 unit that isn't allowed becomes an underscore: the emoji counts as two and É as
    // one, which makes three.
    counter->Add(1, {{"É 1", "😀É"}});
    EXPECT_EQ(counter->Take()->DataPoints.at(0).Attributes["__1"], "___");
    EXPECT_THAT(lines.Take(), testing::ElementsAre(testing::StartsWith("warning: Ignoring invalid tag c")));
}

}  // namespace
