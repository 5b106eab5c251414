/*
 * Replaces the platform's device class with a small table and checks what the retriever reports
 * for known and for missing facts.
 */
#include "core/device/QVDeviceInfoRetriever.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"

using Stratolance::QVDeviceInfoRetriever;

TEST(QVDeviceInfoRetriever, ReturnsTheDevicesFactsOrDefaults) {
    Engine::World world({.content = "content"});
    Engine::Json facts = {{"getDeviceModel", "Fairphone 5"}, {"getRegionCode", "PL"}};
    Engine::Device::Current().SetClass("DeviceInfo", [&](std::string_view method, auto&, auto&) {
        auto fact = facts.find(method);
        // An empty Json stands for a fact that the device doesn't know.
        return fact == facts.end() ? Engine::Json() : *fact;
    });
    QVDeviceInfoRetriever retriever("install", "");
    EXPECT_EQ(retriever.FIU(), "install");
    EXPECT_FALSE(retriever.BundleId().empty());
    EXPECT_EQ(retriever.DeviceType(), "Fairphone 5");
    // The table has no version, language or advertising id, so the defaults are returned.
    EXPECT_EQ(retriever.OSVersion(), "13.1");
    EXPECT_EQ(retriever.Region(), "PL");
    EXPECT_EQ(retriever.Language(), "pt");
    EXPECT_EQ(retriever.AdId(), "");
}
