/*
 * Checks which properties of the device are read and reported, and how low memory warnings are
 * passed on. PlatformDeviceInfo listens to the application events, so a test swaps the simulated
 * device, raises a pause and a resume, and then reads the properties again. RememberedAnalytics
 * keeps the events sent, in order, for comparison.
 */
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;

TEST(PlatformDeviceInfo, UpdatesAndReportsTheDevicesProperties) {
    Engine::World world;
    Support::RememberedAnalytics analytics;
    PlatformApplicationEvents events(Support::QuietLogger());
    PlatformDeviceInfo info(events);
    EXPECT_EQ(info.System().Platform, PlatformType::Linux);
    EXPECT_GT(info.System().TotalMemorySize, 0);
    info.EnableAnalytics(analytics);
    // Points into a vector that grows with the next DeviceParameters event, so it must not be used
    // after the second EnableAnalytics call.
    AnalyticsParameters& sent = analytics.events["DeviceParameters"].at(0);
    EXPECT_EQ(sent.size(), 31u);
    // The group name joins brand and device with a blank; with both empty only the blank is left.
    EXPECT_EQ(sent["androidDeviceGroupName"], " ");

    std::filesystem::create_directories(world.Options().data / "settings");
    Engine::ReplaceFile(world.Options().data / "settings/ZorvAppsInfo.json",
                        R"({"Apps": [{"PackageName": "a", "ProjectId": "one", "UrlSchemes": ["x", "y"]},
                                     {"PackageName": "b", "ProjectId": "two"}]})");
    Engine::Device::Of(world).SetClass(
        "DeviceInfo", [](std::string_view method, const std::vector<Engine::Json>& all, const auto&) -> Engine::Json {
            if (method == "getSystemSdkInt") return 34;
            // Cuts off "get", so getBrand returns "Brand" and getDevice returns "Device".
            if (method == "getBrand" || method == "getDevice") return std::string(method.substr(3));
            // Reports the second package asked for, "b", and one that isn't in the file. Only "b"
            // matches an entry, which gives the single project "two".
            if (method == "getInstalledApps") return {all[0][1], "unknown"};
            return {};
        });
    // Pausing doesn't refresh the properties; the new device shows up only after the resume below.
    world.OnPause.Raise(true);
    EXPECT_FALSE(info.System().Android);
    world.OnPause.Raise(false);
    EXPECT_EQ(info.System().Platform, PlatformType::Android);
    info.EnableAnalytics(analytics);
    EXPECT_EQ(analytics.events["DeviceParameters"].at(1)["androidDeviceGroupName"], "Brand Device");
    const auto installed = info.FetchInstalledHarrowenApps();
    ASSERT_EQ(installed.size(), 1u);
    EXPECT_EQ(installed[0].ProjectId, "two");
    EXPECT_EQ(ZorvAppsInfo::Data().AppByScheme("y")->ProjectId, "one");
    EXPECT_EQ(ZorvAppsInfo::Data().AppByScheme("z"), nullptr);
}

TEST(PlatformApplicationEvents, ReportsLowMemory) {
    Engine::World world;
    Support::RememberedAnalytics analytics;
    std::vector<int> levels;
    int frames = 0;
    {
        // The inner block destroys the events before the last warning and frame, which must no
        // longer reach the handlers.
        PlatformApplicationEvents events(Support::QuietLogger());
        events.LowMemoryWarningReceived.Add([&](int level) { levels.push_back(level); });
        events.OnApplicationUpdate.Add([&] { ++frames; });
        // Raised before analytics is enabled, so it is heard as level 15 but not sent: four levels
        // are heard and three events sent.
        world.OnLowMemory.Raise();
        events.EnableAnalytics(analytics);
        for (int level : {40, 20, 15}) events.ReceiveLowMemory(level);
        world.RunFrame();
        world.RunFrame();
    }
    world.OnLowMemory.Raise();
    world.RunFrame();
    EXPECT_EQ(levels, (std::vector{15, 40, 20, 15}));
    EXPECT_EQ(frames, 2);
    auto& sent = analytics.events["MemoryWarningReceived"];
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0]["memory_level"], "background");
    EXPECT_EQ(sent[1]["memory_level"], "ui_hidden");
    EXPECT_EQ(sent[2]["memory_level"], "unknown_15");
    EXPECT_GT(std::stoi(sent[2]["free_memory_mb"]), 0);
}
