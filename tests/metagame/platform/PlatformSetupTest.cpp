/*
 * Starts the platform's services inside a test world and watches how they follow the player, log
 * in, and use what the device offers. Settings are written to the world's data directory before
 * the start, since that is where the service addresses are read from, and a small local listener
 * plays the server. Device features are classes registered by name: a test first runs without the
 * class and then adds it. Requests and events only make progress while the world runs, so most
 * checks wait for a condition or a frame.
 */
#include "metagame/platform/PlatformSetup.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/net/HttpListener.h"
#include "engine/world/World.h"
#include "libs/analytics/SentEvents.h"
#include "metagame/Support.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "support/Await.h"
#include "support/LogLines.h"

using Stratolance::PlatformSetup;

TEST(PlatformSetup, UpdatesThePlayerWithoutAnyServices) {
    Engine::World world;
    // There is no instance until InitializePlatform has run, so callers that come earlier get a
    // null pointer.
    EXPECT_EQ(PlatformSetup::Instance(), nullptr);
    PlatformSetup::InitializePlatform();
    ASSERT_NE(PlatformSetup::Instance(), nullptr);
    const std::string player = Engine::NewUuid();
    // A new player, the same one again, and an id that is not valid. Only the first may change
    // anything.
    for (const std::string& id : {player, player, std::string("no uuid")}) {
        PlatformSetup::FollowPlayer(id);
        EXPECT_EQ(PlatformSetup::Instance()->Identification().Player().AccountId(), player);
    }
    // Each instance counts as one session.
    EXPECT_EQ(PlatformSetup::Instance()->Identification().SessionCount(), 2);
    world.RunFor(0.1);
}

TEST(PlatformSetup, RegistersNoAccountBeforeThePlayerHasOne) {
    Engine::World world;
    std::vector<std::string> registered;
    // Port 0 lets the system pick a free port, which is then written into the settings.
    const Engine::HttpListener service("127.0.0.1", 0, [&](const Engine::HttpCall& call) {
        registered.push_back(Engine::ParseJson(call.body, "body").value("id", ""));
        // The refusal does not matter here: the test only needs to see which id was sent.
        return Engine::HttpAnswer{.status = 403};
    });
    std::filesystem::create_directories(world.Options().data / "settings");
    Engine::ReplaceFile(world.Options().data / "settings/PlatformServices.json",
                        R"({"AuthenticationHost": "http://127.0.0.1:)" + std::to_string(service.Port()) + "\"}");
    PlatformSetup::InitializePlatform(false);
    // Gives a registration that comes too early the time to arrive. It would then be first in the
    // list and fail the last check.
    world.RunFor(1);
    const std::string player = Engine::NewUuid();
    PlatformSetup::FollowPlayer(player);
    Support::RunUntil(world, [&] { return !registered.empty(); });
    EXPECT_EQ(registered.front(), player);
}

TEST(PlatformSetup, LogsWhyServicesAreUnavailable) {
    Engine::World world;
    // Taken before the platform starts, so that the warnings from reading the settings are
    // included.
    Support::LogLines& log = Support::LogLines::Of(world);
    const Engine::HttpListener service("127.0.0.1", 0,
                                       [](const Engine::HttpCall&) { return Engine::HttpAnswer{.status = 403}; });
    std::filesystem::create_directories(world.Options().data / "settings");
    // The first address lacks its scheme and is reported as a mistake in the settings. The second
    // is valid, but the listener behind it refuses the login.
    Engine::ReplaceFile(world.Options().data / "settings/PlatformServices.json",
                        R"({"UserReportHost": "localhost:9100", "AuthenticationHost": "http://127.0.0.1:)" +
                            std::to_string(service.Port()) + "\"}");
    PlatformSetup::ConfigureCustomPayload(
        std::make_shared<Harrowen::Platform::PurchaseMetadata>(Harrowen::Platform::PurchaseMetadata{{"level", "3"}}));
    PlatformSetup::ConfigureCustomPayload(nullptr);  // keeps the last one
    PlatformSetup::InitializePlatform();
    bool isRefused = false;
    // The login is refused only while the world runs, so subscribing after the start is early
    // enough.
    auto refused =
        PlatformSetup::Instance()->Account().OnFailedToAuthenticate().Subscribe([&](const auto&) { isRefused = true; });
    Support::RunUntil(world, [&] { return isRefused; });
    std::string lines;
    // Joined into one text, so that the order of the lines is irrelevant and a failure prints the
    // whole log.
    for (const std::string& line : log.Take()) lines += line + '\n';
    for (const char* expected : {"warning: UserReportHost in PlatformServices.json must begin with http://",
                                 "info: No popups are shown, because nothing is sold for real money",
                                 "warning: The platform's account is not logged in: ProtocolError (403)"}) {
        EXPECT_NE(lines.find(expected), lines.npos) << lines;
    }
}

TEST(PlatformSetup, ReportsThePlayersAgeRangeFromTheDevice) {
    Engine::World world;
    Support::SentEvents events;
    // The device has no such class yet. This is still reported, as the event with "False".
    PlatformSetup::RequestAgeAssurance();
    Engine::Device::Of(world).SetClass(
        "AgeAssuranceAndroidEntry", [](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
            // The device answers through the listener and not through the return value. The second
            // number is the upper age that shows up in the event as 15.
            if (method == "requestAgeSignals") listener("OnRequestAgeSignalsSuccess", {13, 15, 1});
            return method.starts_with("get") ? Engine::Json(1) : Engine::Json(true);
        });
    PlatformSetup::RequestAgeAssurance();
    world.RunFrame();
    // Stops here if an event is absent, because the lines below access both by index.
    ASSERT_EQ(events.all.size(), 2u);
    EXPECT_EQ(events.all[0].parameters["isAgeVerificationAvailable"], "False");
    EXPECT_EQ(events.all[1].parameters["isAgeVerificationAvailable"], "True");
    EXPECT_EQ(events.all[1].parameters["ageUpper"], "15");
    EXPECT_EQ(events.all[1].parameters["ageVerificationStatus"], "Supervised");
    EXPECT_EQ(events.all[1].parameters["resolutionStatus"], "Resolved");
}

namespace Stratolance {

TEST_F(MetagameTest, OffersTheDevicesGameServiceIfItHasOne) {
    using Harrowen::AccountRecovery::ProviderType;
    PlatformSetup::InitializePlatform();
    // Without the class on the device the provider is not offered.
    EXPECT_FALSE(requestors.accountSync->IsEnabled(ProviderType::GooglePlay));
    Engine::Device::Of(world).SetClass("PlayGamesPlatform",
                                       [](std::string_view, const auto&, const Engine::DeviceListener& listener) {
                                           // Some calls come without a listener, and only the
                                           // others can be told that the player cancelled.
                                           if (listener) listener("onSignIn", {"Canceled"});
                                           return Engine::Json();
                                       });
    // New requestors are made once the class exists, as they would be on a device that had it from
    // the start.
    const MetagameRequestorCollection later{client, requestHandler, caches, configs, collections, ticks};
    ASSERT_TRUE(later.accountSync->IsEnabled(ProviderType::GooglePlay));
    const auto login = Support::Await(world, later.accountSync->Login(ProviderType::GooglePlay));
    // Each layer puts its own name in front of the reason it was given, so the device's "Canceled"
    // ends up last.
    EXPECT_EQ(login.error->msg, "GooglePlay: Failed to log in. GooglePlayGames: Failed to log in. Canceled");
}

}  // namespace Stratolance
