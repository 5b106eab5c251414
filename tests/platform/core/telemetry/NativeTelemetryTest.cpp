/*
 * Drives the telemetry calls of native code and the static GameMetrics against a real
 * PlatformMetrics. The first test catches the listener that NativeTelemetry gives to the device
 * and calls it as native code would. The others switch GameMetrics on and off and attach it to one
 * metrics object after another. Results are read by taking the data of instruments, which are
 * found by their normalized names.
 */
#include "platform/core/telemetry/NativeTelemetry.h"

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "platform/core/Support.h"
#include "platform/core/telemetry/GameMetrics.h"
#include "support/LogLines.h"

using namespace Harrowen::Platform;

TEST(NativeTelemetry, UsesTheGamesMetricsWhileItExists) {
    Engine::World world;
    Engine::DeviceListener device;
    Engine::Device::Of(world).SetClass("Telemetry", [&](auto, const auto&, const Engine::DeviceListener& listener) {
        device = listener;
        return Engine::Json();
    });
    PlatformMetrics metrics({{"platform", "linux"}}, Support::QuietLogger());
    Support::LogLines& lines = Support::LogLines::Of(world);
    {
        NativeTelemetry native(metrics, {PlatformThreading(), {PlatformLogLevel::Warn}, [] { return LogIdentity(); }});
        // Name and unit are joined to start_up_ms, in lower case and with an underscore for the
        // space. Tags and bucket bounds arrive as JSON text.
        EXPECT_EQ(device("createHistogram", {"Start Up", "", "ms", R"({"a": "b"})", "[1, 2]"}), "start_up_ms");
        // A null description or unit stays absent, while the empty description of the histogram
        // stays an empty string. Unreadable tags don't prevent the creation.
        EXPECT_EQ(device("createCounter", {"falls", nullptr, nullptr, "no json"}), "falls");
        // 1.5 lies between the bounds 1 and 2, which gives the bucket counts 0, 1, 0.
        device("observeHistogram", {"start_up_ms", 1.5, ""});
        device("addCounter", {"falls", 2, "no json"});
        device("setGauge", {"falls", 7, ""});  // This metric is a counter, not a gauge.
        device("addCounter", {"unknown", 1, ""});
        device("createGauge", {"x", "", "", R"({"platform": "other"})"});  // This tag is already used by all metrics.
        // Arguments of the wrong types must not make the listener throw, or the test would end
        // here.
        device("addCounter", {5, "", ""});
    }
    // The native telemetry has been destroyed, so this call must be ignored: the counter stays at
    // 2 and doesn't reach 3.
    device("addCounter", {"falls", 1, ""});
    const std::vector<std::string> told = lines.Take();
    for (const char* text :
         {"Could not cast instrument to IGauge", "Could not find instrument to update native counter"}) {
        EXPECT_THAT(told, testing::Contains(testing::HasSubstr(text)));
    }
    // Only start_up_ms and falls exist, since x was refused for its platform tag.
    ASSERT_EQ(metrics.GetInstrumentList().size(), 2u);
    Metric histogram = metrics.GetInstrument("start_up_ms")->Take().value();
    EXPECT_EQ(histogram.DataPoints.at(0).BucketCounts, (std::vector{0, 1, 0}));
    EXPECT_EQ(histogram.DataPoints.at(0).Attributes["a"], "b");
    EXPECT_EQ(histogram.Description, "");
    const Metric counter = metrics.GetInstrument("falls")->Take().value();
    EXPECT_EQ(counter.DataPoints.at(0).Value, 2);
    EXPECT_FALSE(counter.Description || counter.Unit);
}

TEST(GameMetrics, CanBeSwitchedOnAndOffAtAnyTime) {
    Engine::World world;
    PlatformMetrics metrics({}, Support::QuietLogger());
    GameMetrics::Prepare(metrics, Support::QuietLogger(), {});
    // Only the middle round counts, so the result is 1 and not 3.
    for (bool isEnabled : {false, true, false}) {
        GameMetrics::UpdateMetricsOptions({isEnabled});
        GameMetrics::IncrementOccurence("win");
    }
    EXPECT_EQ(metrics.GetInstrument("harrowen.game.win")->Take().value().DataPoints.at(0).Value, 1);
    // GameMetrics is static and outlives the local metrics, so it has to let go of them before
    // they are destroyed.
    GameMetrics::Release(metrics);
}

TEST(GameMetrics, ContinuesWhenThePlatformIsBuiltAgain) {
    Engine::World world;
    // Tracking that starts while metrics are off is not remembered, so ending it later creates no
    // instrument.
    GameMetrics::StartTracking("disabled");
    GameMetrics::UpdateMetricsOptions({.Enabled = true});
    // There is no PlatformMetrics yet; the start time is kept until one has been prepared.
    GameMetrics::StartTracking("early");
    GameMetrics::EndTracking("unknown");
    auto metrics = std::make_unique<PlatformMetrics>(MetricTags(), Support::QuietLogger());
    GameMetrics::Prepare(*metrics, Support::QuietLogger(), {.Enabled = true});
    GameMetrics::StartTracking(GameManagedMetric::ColdLoadingTime);
    GameMetrics::StartTracking("race", {{"a", "1"}, {"b", "2"}});
    // Trackings that are still open survive the release: the cold loading and the race start with
    // the first metrics object and are recorded in the second.
    GameMetrics::Release(*metrics);
    GameMetrics::StartTracking("between");
    metrics = std::make_unique<PlatformMetrics>(MetricTags(), Support::QuietLogger());
    GameMetrics::Prepare(*metrics, Support::QuietLogger(), {.Enabled = true});
    // These two seconds are the 2000 ms expected of each tracking that is still open.
    world.RunFrame(2);
    GameMetrics::EndTracking(GameManagedMetric::ColdLoadingTime);
    for (const char* name : {"early", "between", "disabled"}) GameMetrics::EndTracking(name);
    // Tags given at the end are laid over those of the start: a=1, b=2 and then b=3 give "1" +
    // "3".
    GameMetrics::EndTracking("race", {{"b", "3"}});
    GameMetrics::EndTracking("race");  // Has no effect, because the tracking has already ended.
    GameMetrics::IncrementOccurence("win");
    auto point = [&](const std::string& name) { return metrics->GetInstrument(name)->Take().value().DataPoints.at(0); };
    EXPECT_NEAR(point("harrowen.game.loading_time_cold_ms").Sum, 2000, 1);
    EXPECT_NEAR(point("harrowen.game.early_ms").Sum, 2000, 1);
    EXPECT_NEAR(point("harrowen.game.between_ms").Sum, 2000, 1);
    EXPECT_FALSE(metrics->GetInstrument("harrowen.game.disabled_ms"));
    MetricPoint race = point("harrowen.game.race_ms");
    EXPECT_EQ(race.Count, 1);
    EXPECT_EQ(race.Attributes["a"] + race.Attributes["b"], "13");
    EXPECT_EQ(point("harrowen.game.win").Value, 1);
    GameMetrics::Release(*metrics);
    GameMetrics::IncrementOccurence("win");
}
