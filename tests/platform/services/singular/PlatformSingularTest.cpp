/*
 * Checks what PlatformSingular tells the Singular library and what it makes of the library's
 * reports. A fake device class notes each method with its first argument, if that is text, and
 * keeps the listener given at initialization, through which the tests then play the library's
 * callback. Each Start builds a new object on the same world and player, so a second one shows
 * what is remembered.
 */
#include "platform/services/singular/PlatformSingular.h"

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "platform/core/Support.h"

using namespace Harrowen::Platform;
using testing::ElementsAre;

namespace {

struct SingularTest : testing::Test {
    Engine::World world;
    std::vector<std::string> calls;
    Engine::DeviceListener library;
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    PlatformIdentification identification{{}, world.Options().data / "p", PlatformPlayer(world.Options().data / "p")};

    SingularTest() {
        Engine::Device::Of(world).SetClass("SingularSDK", [this](std::string_view method, const auto& arguments,
                                                                 const Engine::DeviceListener& listener) {
            if (method == "InitializeSingularSDK") library = listener;
            calls.push_back(std::string(method) + (arguments.empty() || !arguments[0].is_string()
                                                       ? ""
                                                       : " " + arguments[0].template get<std::string>()));
            return Engine::Json();
        });
    }
    std::unique_ptr<PlatformSingular> Start() {
        const PlatformLogger logger = Support::QuietLogger();
        return std::make_unique<PlatformSingular>(identification, logger, UserAcquisition::Facebook(logger), analytics);
    }
};

}  // namespace

TEST_F(SingularTest, StartsTheLibraryWithItsIdsAndUpdatesThePlayer) {
    const auto singular = Start();
    const std::string id = identification.Player().AccountId();
    // The order counts: the global properties are set before the library starts, and the player's
    // id after it. The id is unset before it is set, even the first time.
    EXPECT_THAT(calls, ElementsAre("SetGlobalProperty iu", "SetGlobalProperty fiu", "InitializeSingularSDK",
                                   "UnsetCustomUserId", "SetCustomUserId " + id));
    calls.clear();
    PlayerAccount other;
    other.Id = "x";
    // This alone has to pass the new id on to the library; the test calls nothing on singular for
    // it.
    identification.UpdatePlayer(other);
    singular->SendEvent("PT");
    singular->SendCustomRevenueEvent("Sale", "EUR", 4.99);
    EXPECT_THAT(calls, ElementsAre("UnsetCustomUserId", "SetCustomUserId x", "Event PT", "CustomRevenue Sale"));
    EXPECT_EQ(analytics->events["singular:Event"][0]["name"], "PT");
    EXPECT_EQ(analytics->events["singular:CustomRevenueEvent"][0]["amount"], "4.99");
}

TEST_F(SingularTest, ReturnsTheCampaignThatBroughtThePlayer) {
    // A campaign_name that is a number is passed over for campaign. A passthrough text sets the
    // part named by its prefix and wins over the report's own field: source_ with nothing behind
    // it empties the source although the network is adnet. Just the first prefix counts, so
    // creative_campaign_x gives the creative campaign_x and leaves the campaign alone.
    struct Case {
        const char *report, *told;
    } cases[] = {
        {R"({"network": "adnet", "campaign_name": 7, "campaign": "spring", "creative_id": "banner"})",
         "adnet/spring/banner"},
        {R"({"campaign": "spring", "passthrough": "creative_campaign_x"})", "/spring/campaign_x"},
        {R"({"network": "adnet", "passthrough": "source_"})", "//"},
        {R"({"network": "adnet"})", "adnet//"},
    };
    auto singular = Start();
    int changes = 0;
    auto subscription = singular->AttributionChanged().Subscribe([&] { ++changes; });
    auto told = [&] {
        return singular->AttributionSource() + "/" + singular->AttributionCampaign() + "/" +
               singular->AttributionCreative();
    };
    for (const Case& each : cases) {
        // A repeated report must not count as a change: 4 reports sent twice give 8 analytics
        // events but 4 changes.
        for (int twice = 0; twice < 2; ++twice) {
            library("OnSingularDeviceAttributionCallback", {Engine::ParseJson(each.report)});
        }
        EXPECT_EQ(told(), each.told);
    }
    library("OnSingularDeviceAttributionCallback", {"nonsense"});
    EXPECT_EQ(changes, 4);
    EXPECT_EQ(analytics->events["singular:AttributionReceived"].size(), 8u);
    EXPECT_EQ(analytics->events["singular:AttributionFailed"].size(), 1u);

    // told refers to the variable, so it now asks the new object. That one hasn't received a
    // report and must know the last one from before.
    singular = Start();
    EXPECT_EQ(told(), "adnet//");
}
