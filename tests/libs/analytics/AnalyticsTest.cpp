/*
 * Checks how analytics events travel to an installed service, and how Monitor reports to the
 * device's MonitoringWrapper class or, without one, to the log. Each test creates its own world
 * first, because the service, the log lines and the device class are set up against it.
 */
#include "libs/analytics/Analytics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/analytics/Monitor.h"
#include "libs/analytics/SentEvents.h"
#include "support/LogLines.h"

using namespace Dravo;
using testing::ElementsAre;

TEST(Analytics, DropsEventsIfNoServiceIsSet) {
    Engine::World world;
    Analytics::SendEvent("early");
    // Sending without a service is tolerated, but initializing without one is an error.
    EXPECT_THROW(Analytics::Initialize(), std::logic_error);
    {
        Support::SentEvents events;
        Analytics::SendEvent("late", {{"a", "1"}});
        EXPECT_EQ(Analytics::FirstInstallId(), "fiu");
        // Only "late" arrives, so "early" was dropped rather than kept until a service appeared.
        ASSERT_EQ(events.all.size(), 1u);
        EXPECT_EQ(events.all[0].id + Engine::ToJsonText(events.all[0].parameters), R"(late{"a":"1"})");
    }
    EXPECT_FALSE(Analytics::IsEnabled());
}

TEST(Monitor, WritesToTheLogIfTheDeviceHasNoMonitoring) {
    Engine::World world;
    Support::LogLines& lines = Support::LogLines::Of(world);
    // The value has 1000 characters, yet the logged line must stay under 400, so long values are
    // cut.
    Monitor("Remote").LogEvent("failed", {{"why", std::string(1000, 'x')}});
    Monitor("Remote").LogEvent("download", {{"success", "True"}});
    const std::vector<std::string> told = lines.Take();
    ASSERT_EQ(told.size(), 2u);
    EXPECT_TRUE(told[0].starts_with("warning: Remote.failed why=xxx")) << told[0];
    EXPECT_LT(told[0].size(), 400u);
    EXPECT_EQ(told[1], "info: Remote.download success=True");
}

TEST(Monitor, MergesParameters) {
    Engine::World world;
    std::vector<std::string> calls;
    Engine::Device::Of(world).SetClass("MonitoringWrapper", [&](auto method, auto& arguments, auto&) {
        calls.push_back(std::string(method) + Engine::JsonText(arguments));
        return Engine::Json();
    });
    Monitor monitor("Remote", {{"a", "1"}, {"b", "2"}});
    // The event's own parameters win over the monitor's, so b becomes 3, and the empty d is left
    // out. The next event has b as 2 again, so merging must not change the monitor's parameters.
    monitor.LogEvent("failed", {{"b", "3"}, {"c", "4"}, {"d", ""}});
    monitor.LogEvent("again");
    EXPECT_THAT(calls, ElementsAre("Init[]", R"(send["Remote.failed",{"a":"1","b":"3","c":"4"}])",
                                   R"(send["Remote.again",{"a":"1","b":"2"}])"));
}
