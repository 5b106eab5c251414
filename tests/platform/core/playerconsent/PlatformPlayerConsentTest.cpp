/*
 * Checks in which countries a player is asked for consent, what is stored on the device, and which
 * analytics events a decision sends. A DeviceInfo class on the simulated device answers
 * getRegionCode with the fixture's country, and In() builds a new consent object for a country
 * over the same world's preferences. A stored decision therefore outlives the object that made it.
 */
#include "platform/core/playerconsent/PlatformPlayerConsent.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;
using enum DataCollectionConsentStatus;

namespace {

/// A player from some country, whose device may contain an earlier decision.
struct PlatformPlayerConsentTest : testing::Test {
    Engine::World world;
    Support::RememberedAnalytics analytics;
    PlatformApplicationEvents events{Support::QuietLogger()};
    std::string country = "DE";
    std::unique_ptr<PlatformDeviceInfo> device;

    PlatformPlayerConsentTest() {
        Engine::Device::Of(world).SetClass("DeviceInfo", [this](std::string_view method, const auto&, const auto&) {
            return method == "getRegionCode" ? Engine::Json(country) : Engine::Json();
        });
    }
    // Sets the country before the device info is created, so a region read at any later point is
    // the new one. The previous device info is destroyed here, so finish with an earlier consent
    // object before calling this again.
    PlatformPlayerConsent In(const std::string& value) {
        country = value;
        device = std::make_unique<PlatformDeviceInfo>(events);
        return {Support::QuietLogger(), *device};
    }
    // Gives -1 while nothing is stored; in the tests below 1 belongs to NotApplicable and 2 to
    // Granted.
    int Stored() { return world.GetPreferences().GetInt("ZORV_PLAYER_CONSENT_VALUE", -1); }
};

TEST_F(PlatformPlayerConsentTest, AsksOnlyWhereTheLawRequiresIt) {
    for (const char* free : {"US", "CH", "NO", "de", ""}) {
        world.GetPreferences().DeleteAll();
        PlatformPlayerConsent consent = In(free);
        EXPECT_FALSE(consent.IsConsentRequestRequired()) << free;
        // Asking whether a request is required stores nothing. Reading the status does, and writes
        // 1.
        EXPECT_EQ(Stored(), -1) << free;
        EXPECT_EQ(consent.ConsentStatus(), NotApplicable) << free;
        EXPECT_EQ(Stored(), 1) << free;
    }
    EXPECT_TRUE(In("FR").IsConsentRequestRequired());  // The player has moved to another country.

    world.GetPreferences().DeleteAll();
    PlatformPlayerConsent consent = In("FR");
    EXPECT_EQ(consent.ConsentStatus(), Unknown);
    EXPECT_EQ(Stored(), -1);
    consent.EnableAnalytics(analytics);
    int required = 0;
    consent.OnConsentRequestRequired.Add([&] { ++required; });
    // Consenting twice must still give one notification, one stored 2 and one event.
    consent.ConsentToDataCollection();
    consent.ConsentToDataCollection();
    EXPECT_EQ(required, 1);
    EXPECT_EQ(Stored(), 2);
    EXPECT_FALSE(In("FR").IsConsentRequestRequired());
    ASSERT_EQ(analytics.events["UserDataConsent"].size(), 1u);
    EXPECT_EQ(analytics.events["UserDataConsent"][0]["type"], "AdvertisingIDForTargetedAds");
}

TEST_F(PlatformPlayerConsentTest, ReportsDecisionsMadeWithoutARequest) {
    PlatformPlayerConsent consent = In("US");
    consent.EnableAnalytics(analytics);
    consent.ForbidDataCollection();
    EXPECT_EQ(analytics.events["NotApplicableConsentChanged"].size(), 1u);
    EXPECT_FALSE(analytics.events.contains("UserDataConsent"));
    DataCollectionConsentStatus heard = Unknown;
    // A new subscriber is told the present status at once: heard changes from Unknown to Denied
    // without another decision.
    auto subscription = consent.OnConsentStatusUpdated([&](DataCollectionConsentStatus status) { heard = status; });
    EXPECT_EQ(heard, Denied);
}

TEST_F(PlatformPlayerConsentTest, ImportsAnOlderDecision) {
    Engine::Device::Of(world).SetClass("PlayerConsentWrapper",
                                       [](auto, const auto&, const auto&) { return Engine::Json(2); });
    // Nothing is stored in the preferences yet, so the wrapper's answer 2 is taken over as Granted
    // and then kept.
    EXPECT_EQ(In("IT").ConsentStatus(), Granted);
    EXPECT_EQ(Stored(), 2);
}

}  // namespace
