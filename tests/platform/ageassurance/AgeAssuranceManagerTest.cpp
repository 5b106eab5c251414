/*
 * Follows the manager from a device that lacks its class to one whose class the test plays itself.
 * The test keeps the listener that the manager hands over and calls it as the device would. All
 * answers go into one string, which fixes their order and number as well as their content.
 */
#include "platform/ageassurance/AgeAssuranceManager.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"

using namespace Harrowen::AgeAssurance;

TEST(AgeAssurance, ReportsTheAgeRangeFromTheDevice) {
    Engine::World world;
    std::string heard;
    auto ask = [&heard](AgeAssuranceManager& manager, const std::string& name) {
        manager.RequestAgeSignals(
            [&heard, name](const RequestAgeSignalsResponse& response) {
                heard += name + std::to_string(response.AgeLower) + "-" + std::to_string(response.AgeUpper) + " as " +
                         std::to_string(int(response.Status)) + ";";
            },
            [&heard, name](const RequestAgeSignalsError& error) { heard += name + error.Message + ";"; });
    };
    AgeAssuranceManager alone;
    // No class has been set yet, so the start fails, and a request is answered with an error
    // instead of silence.
    EXPECT_FALSE(alone.Initialize());
    EXPECT_EQ(alone.VerificationStatus(), VerificationStatus::Unknown);
    ask(alone, "alone: ");
    EXPECT_EQ(heard, "alone: Bridge not initialized;");

    Engine::DeviceListener device;
    Engine::Device::Of(world).SetClass(
        "AgeAssuranceAndroidEntry", [&](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
            // Calls without a listener must not wipe out the one kept earlier.
            if (listener) device = listener;
            if (method == "getVerificationStatus") return Engine::Json(1);
            // The manager knows no status 9 and has to report Unknown.
            if (method == "getResolutionStatus") return Engine::Json(9);
            return Engine::Json(true);
        });
    AgeAssuranceManager manager;
    EXPECT_TRUE(manager.Initialize());
    // Here false means that the manager has already been started.
    EXPECT_FALSE(manager.Initialize());
    EXPECT_EQ(manager.VerificationStatus(), VerificationStatus::Supervised);
    EXPECT_EQ(manager.ResolutionStatus(), ResolutionStatus::Unknown);

    heard.clear();
    ask(manager, "first: ");
    // Takes the place of the first request, whose callbacks then stay silent.
    ask(manager, "second: ");
    device("OnRequestAgeSignalsSuccess", {13, 15, 7});
    device("OnRequestAgeSignalsSuccess", {13, 15, 0});
    // Two reports came in for one request, but only one answer may be heard. The frame runs before
    // the third request, so nothing left over can reach that one.
    world.RunFrame();
    ask(manager, "third: ");
    device("OnRequestAgeSignalsFailure", {-3, "no account"});
    world.RunFrame();
    EXPECT_EQ(heard, "second: 13-15 as -1;third: no account;");
}
