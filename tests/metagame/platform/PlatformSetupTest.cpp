#include "metagame/platform/PlatformSetup.h"

#include <gtest/gtest.h>

#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "libs/analytics/SentEvents.h"
#include "metagame/Support.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/services/metagameconnection/recovery/LoginController.h"
#include "support/Await.h"

using Stratolance::PlatformSetup;

TEST(PlatformSetup, FollowsThePlayerWithoutAnyService) {
    Engine::World world;
    EXPECT_EQ(PlatformSetup::Instance(), nullptr);
    PlatformSetup::InitializePlatform();
    ASSERT_NE(PlatformSetup::Instance(), nullptr);
    const std::string player = Engine::NewUuid();
    for (const std::string& id : {player, player, std::string("no uuid")}) {
        PlatformSetup::FollowPlayer(id);
        EXPECT_EQ(PlatformSetup::Instance()->Identification().Player().AccountId(), player);
    }
    // One session for each instance.
    EXPECT_EQ(PlatformSetup::Instance()->Identification().SessionCount(), 2);
    world.RunFor(0.1);
}

TEST(PlatformSetup, ReportsWhatTheDeviceKnowsOfThePlayersAge) {
    Engine::World world;
    Support::SentEvents events;
    PlatformSetup::RequestAgeAssurance();
    Engine::Device::Of(world).SetClass(
        "AgeAssuranceAndroidEntry", [](std::string_view method, const auto&, const Engine::DeviceListener& listener) {
            if (method == "requestAgeSignals") listener("OnRequestAgeSignalsSuccess", {13, 15, 1});
            return method.starts_with("get") ? Engine::Json(1) : Engine::Json(true);
        });
    PlatformSetup::RequestAgeAssurance();
    world.RunFrame();
    ASSERT_EQ(events.all.size(), 2u);
    EXPECT_EQ(events.all[0].parameters["isAgeVerificationAvailable"], "False");
    EXPECT_EQ(events.all[1].parameters["isAgeVerificationAvailable"], "True");
    EXPECT_EQ(events.all[1].parameters["ageUpper"], "15");
    EXPECT_EQ(events.all[1].parameters["ageVerificationStatus"], "Supervised");
    EXPECT_EQ(events.all[1].parameters["resolutionStatus"], "Resolved");
}

namespace Stratolance {

TEST_F(MetagameTest, OffersTheGamesServiceOfADeviceThatHasOne) {
    using Harrowen::AccountRecovery::ProviderType;
    PlatformSetup::InitializePlatform();
    EXPECT_FALSE(requestors.accountSync->IsEnabled(ProviderType::GooglePlay));
    Engine::Device::Of(world).SetClass("PlayGamesPlatform",
                                       [](std::string_view, const auto&, const Engine::DeviceListener& listener) {
                                           if (listener) listener("onSignIn", {"Canceled"});
                                           return Engine::Json();
                                       });
    const MetagameRequestorCollection later{client, requestHandler, caches, configs, collections, ticks};
    ASSERT_TRUE(later.accountSync->IsEnabled(ProviderType::GooglePlay));
    const auto login = Support::Await(world, later.accountSync->Login(ProviderType::GooglePlay));
    EXPECT_EQ(login.error->msg, "GooglePlay: Failed to log in. GooglePlayGames: Failed to log in. Canceled");
}

}  // namespace Stratolance
