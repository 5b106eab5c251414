/*
 * Runs the analytics service against a fake device class and checks what reaches the device, a
 * logger and the session metric. The first test keeps the listener that comes with Init and later
 * reports a session through it, as the device would. The second passes an EventPoster instead and
 * lets the world's clock and pause signal form the sessions. The last leaves Analytics out and
 * checks which observer hears the start and the pauses.
 */
#include "platform/services/analytics/Analytics.h"

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "platform/core/Support.h"
#include "platform/services/analytics/AnalyticsLifecycleListener.h"

using namespace Harrowen::Platform;

namespace {

struct Names final : IAnalyticsLogger {
    std::vector<std::string> heard;
    void LogEvent(const std::string& eventId, const AnalyticsParameters&, bool) override { heard.push_back(eventId); }
};

}  // namespace

TEST(PlatformAnalytics, SendsEventsToTheDeviceAndEveryLogger) {
    Engine::World world;
    std::vector<std::string> calls;
    Engine::DeviceListener device;
    Engine::Device::Of(world).SetClass("AnalyticsWrapper", [&](std::string_view method, const auto& arguments,
                                                               const Engine::DeviceListener& listener) {
        if (method == "Init") device = listener;
        calls.push_back(std::string(method) +
                        Engine::JsonText(method == "Init" ? arguments[1] : Engine::Json(arguments)));
        return Engine::Json();
    });
    const std::filesystem::path folder = world.Options().data / "p";
    PlatformIdentification identification({.ProjectId = "abc"}, folder, PlatformPlayer(folder));
    PlatformMetrics metrics({}, Support::QuietLogger());
    const TrackingTransparencyService tracking{PlatformThreading()};
    Names names;
    {
        Analytics analytics({.Loggers = {&names}}, identification, tracking, metrics, Support::QuietLogger());
        // Cuts the list down to the first call, so that anything else the constructor sends can't
        // upset the exact list below.
        calls.resize(1);
        // The keys are out of alphabetical order, so the expected ["b","a"] and ["1","2"] show
        // that the given order is kept; the 2 after them counts the pairs.
        analytics.SendEvent("Won", {{"b", "1"}, {"a", "2"}}, true);
        // Just "team" may reach the device: the header that holds the player's id and a blank name
        // must be refused.
        for (const char* key : {"DravoPlayerId", "  ", "team"}) analytics.SetIdentifier(key, "7");
        PlayerAccount other;
        other.Id = "x";
        identification.UpdatePlayer(other);
        analytics.RemoveLogger(names);
        analytics.SendEvent("Lost", {}, false);
    }
    EXPECT_THAT(calls,
                testing::ElementsAre(R"(Init"android-abc")", R"(LogEvent["Won",["b","a"],["1","2"],2,true])",
                                     R"(AddHeaderModifier["team","7"])", R"(AddHeaderModifier["ZorvAccountId","x"])",
                                     R"(AddHeaderModifier["DravoPlayerId","x"])", R"(LogEvent["Lost",[],[],0,false])",
                                     "TriggerAllEventsUpload[]"));
    EXPECT_THAT(names.heard, testing::ElementsAre("Won"));
    // Analytics is already destroyed here, so the kept listener must reach the metrics without it.
    device("OnSessionClosed", {90000});
    EXPECT_EQ(metrics.GetInstrument("harrowen.platform.sdk.analytics.session_duration")->Take()->DataPoints[0].Sum,
              90000);
}

TEST(PlatformAnalytics, MeasuresSessionsOnAComputer) {
    Engine::World world;
    world.RunFrame(0.01);
    const std::filesystem::path folder = world.Options().data / "p";
    PlatformIdentification identification({.ProjectId = "abc"}, folder, PlatformPlayer(folder));
    PlatformMetrics metrics({}, Support::QuietLogger());
    {
        const Analytics analytics(
            {}, identification, TrackingTransparencyService{PlatformThreading()}, metrics, Support::QuietLogger(),
            EventPoster::To("http://127.0.0.1:1", [] { return DataCollectionConsentStatus::Denied; }));
        // Two seconds pass before the pause and three after it, which makes 2000 + 3000 = 5000
        // milliseconds; the ten seconds of the pause must not count.
        world.RunFrame(2);
        world.OnPause.Raise(true);
        world.RunFrame(10);
        world.OnPause.Raise(false);
        world.RunFrame(3);
    }
    // Read after the block, because no pause ends the second session: it has to be recorded when
    // analytics is destroyed.
    const MetricPoint sessions =
        metrics.GetInstrument("harrowen.platform.sdk.analytics.session_duration")->Take()->DataPoints.at(0);
    EXPECT_EQ(sessions.Count, 2);
    EXPECT_NEAR(sessions.Sum, 5000, 10);
}

TEST(PlatformAnalytics, NotifiesOneObserverWhenTheGameIsRunning) {
    Engine::World world;
    struct Observer final : ILifecycleObserver {
        std::string heard;
        void OnStart() override { heard += "start,"; }
        void OnPause(bool isPaused) override { heard += isPaused ? "paused," : "goes on"; }
    } one, other;
    // The first observer stays in place, and the second call must neither replace it nor add to
    // it.
    AnalyticsLifecycleListener::CreateWithObserver(one);
    AnalyticsLifecycleListener::CreateWithObserver(other);
    world.RunFrame();
    for (bool isPaused : {true, false}) world.OnPause.Raise(isPaused);
    EXPECT_EQ(one.heard, "start,paused,goes on");
    EXPECT_EQ(other.heard, "");
}
