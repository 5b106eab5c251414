/*
 * Runs player journeys, popup offers and cross-promotion together against local services. An
 * analytics event of the game is evaluated as a trigger; if it fulfils the current step, the
 * step's popup is shown, its action is confirmed and the journey waits for the next event. Actions
 * can also be pushed by the game's own server. A test may call Build() again: the platform is then
 * a new one, while the services and the analytics keep what they have gathered.
 */
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/ui/Screen.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/more/MoreServices.h"
#include "platform/more/crosspromo/CrossPromoService.h"
#include "platform/more/playerjourney/PlayerJourneyManager.h"
#include "platform/services/popups/PopupOffers.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

// Claims to be connected all the time. A test raises pushes to deliver journeys, and since the
// first argument of Subscribe is ignored, every subscriber receives each of them.
struct ServerOfTheGame final : Journeys::IPlayerJourneyMetagameAdapter {
    Engine::Event<const Journeys::PlayerJourneys&> pushes;
    bool IsConnected() const override { return true; }
    Engine::Subscription Subscribe(const std::string&,
                                   std::function<void(const Journeys::PlayerJourneys&)> callback) override {
        return pushes.Subscribe(std::move(callback));
    }
};

/// A game that uses journeys and advertisements, and the platform's local services.
struct JourneysTest : testing::Test {
    Engine::World world;
    const std::filesystem::path folder = world.Options().data / "liveops";
    Stratolance::LocalServices services{world.Options().data / "services.json"};
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    std::shared_ptr<ServerOfTheGame> server = std::make_shared<ServerOfTheGame>();
    HarrowenPlatformOptions options;
    std::unique_ptr<HarrowenPlatform> platform;

    // Writes the popups and journeys before a platform is built, so the first request already
    // finds them.
    JourneysTest() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        for (const char* popup : {"welcome", "other-game"}) {
            std::filesystem::create_directories(folder / "popups" / popup);
            Engine::ReplaceFile(folder / "popups" / popup / "page.html",
                                "<body><a href='popuptool://close'></a></body>");
        }
        // Only the first journey is running. The second ended long ago, and the third starts in
        // 2100 if its date is read as Unix seconds, so neither Bought nor Sold is awaited at the
        // beginning.
        Engine::ReplaceFile(folder / "journeys.json", R"({"journeyConfigs": [{"journeyId": "first-days", "steps": [
            {"triggerEventName": "MatchEnded",
             "triggerConditions": [{"variable": "kills", "comparisonType": "GREATER_THAN_OR_EQUAL", "targetValue": "3"}],
             "popup": {"actionId": "welcome-him", "popupId": "welcome"}},
            {"triggerEventName": "Bought"}]},
            {"journeyId": "over", "endDate": 1, "steps": [{"triggerEventName": "Bought"}]},
            {"journeyId": "later", "startDate": 4102444800, "steps": [{"triggerEventName": "Sold"}]}]})");
    }
    void Build() {
        // Ends the old platform before the next one starts, so that the two never work on the same
        // data at once.
        platform.reset();
        PlatformServiceHosts hosts;
        // One local server answers for all five services.
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.PopupsHost, &hosts.OffersManagerHost,
                                  &hosts.PlayerJourneyHost, &hosts.DeepLinkHost}) {
            *host = services.Url();
        }
        // The adapter is handed over as it is at this moment, so a test that wants to go without
        // it has to reset it before the build. The short retry time lets a popup that couldn't be
        // shown come again within a test's patience.
        platform = HarrowenPlatformBuilder(options)
                       .WithServices(MoreServices())
                       .WithServiceHosts(hosts)
                       .WithAnalytics(analytics)
                       .WithLiveOps({42, "secret"})
                       .WithPopupOffers({{{"default", ""}}, nullptr, ""})
                       .WithPlayerJourney({.PopupRetryTimeoutInSeconds = 1, .PlayerJourneyMetagameAdapter = server})
                       .WithCrossPromo()
                       .Build();
    }
    bool IsPopupShown() const { return platform->Services().PopupOffers->Tool().PopupVisible(); }
    // Runs the world until the journey service has answered. The platform must have been built
    // with an adapter, since there is no such service otherwise.
    Journeys::PlayerJourneys Journeys() {
        const auto asked = platform->Services().PlayerJourney->GetPlayerJourneys();
        return *Support::Await(world, asked);
    }
    // Waits for a task and unwraps its value. A failure is reported with its error text, and place
    // lets the wait name the line of the caller instead of this one.
    template <class T>
    T Get(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        const Result<T> result = Support::Await(world, task, place);
        EXPECT_TRUE(result.IsSuccessful()) << Result<>::Error(result.Exception()).ToString();
        return result.Value();
    }
};

}  // namespace

TEST_F(JourneysTest, LeadThePlayerFromStepToStep) {
    Build();
    // Only the current step of a running journey is listened for, so the second step's Bought is
    // missing.
    EXPECT_EQ(Journeys().Events, std::vector<std::string>{"MatchEnded"});
    // Two kills are below the target of 3: the event is evaluated successfully but leads to no
    // action.
    analytics->SendEvent("MatchEnded", {{"kills", "2"}}, false);
    Support::RunUntil(world, [&] { return analytics->events["player-journey:evaluate-request-success"].size() == 1u; });
    // Gives a popup that must not come enough time to appear, as the check alone would pass too
    // early.
    world.RunFor(3);
    EXPECT_FALSE(IsPopupShown());

    // The values are compared as numbers. As text, "10" would come before "3" and the step would
    // not be fulfilled.
    analytics->SendEvent("MatchEnded", {{"kills", "10"}}, false);
    Support::RunUntil(world, [&] { return IsPopupShown(); });
    Support::RunUntil(
        world, [&] { return analytics->events["player-journey:action-confirmed-request-success"].size() == 1u; });
    // The first step is done: the journey now waits for Bought, no action is left open, and PartOf
    // shows that the player is still in it.
    const Journeys::PlayerJourneys next = Journeys();
    EXPECT_EQ(next.Events, std::vector<std::string>{"Bought"});
    EXPECT_TRUE(next.Actions->empty());
    EXPECT_EQ(next.InstanceStates.at(0).State, Journeys::JourneyState::PartOf);

    Build();  // Another player has logged in.
    EXPECT_EQ(analytics->loggers.size(), 2u);
}

TEST_F(JourneysTest, NeedNoLogin) {
    options.ShouldSkipAuthentication = true;
    Build();
    EXPECT_EQ(Journeys().Events, std::vector<std::string>{"MatchEnded"});
    EXPECT_TRUE(Get(platform->Services().CrossPromo->FetchInstalls()).empty());
}

TEST_F(JourneysTest, FailWithoutAConnectionToTheGamesServer) {
    // A null adapter must not stop the whole platform: the journey service alone is left out, and
    // an event tells why.
    server.reset();
    Build();
    EXPECT_FALSE(platform->Services().PlayerJourney);
    EXPECT_EQ(analytics->events["player-journey:sdk-initialization-error"].at(0)["error_message"],
              "Metagame Client is null");
    const std::string enabled = analytics->events["PlatformSDKInitialized"].at(0)["enabled_services"];
    // The service is listed because the game has asked for it, even though it could not start. The
    // semicolon shows that it follows another entry.
    EXPECT_NE(enabled.find(";PlayerJourney"), enabled.npos) << enabled;
}

TEST_F(JourneysTest, GoOnWhileThePopupIsShown) {
    Build();
    // Waits until the journeys are known, so that MatchEnded is already awaited when it is sent.
    Journeys();
    analytics->SendEvent("MatchEnded", {{"kills", "10"}}, false);
    auto& confirmed = analytics->events["player-journey:action-confirmed-request-success"];
    Support::RunUntil(world, [&] { return confirmed.size() == 1u; });
    // Nobody has closed the popup, yet the next event has to be evaluated: the first evaluation
    // was for MatchEnded, the second is for Bought.
    analytics->SendEvent("Bought", {}, false);
    auto& evaluated = analytics->events["player-journey:evaluate-request-success"];
    Support::RunUntil(world, [&] { return evaluated.size() == 2u; });
}

TEST_F(JourneysTest, AdvertiseAnotherGameAndReportItsInstallation) {
    Build();
    std::vector<std::string> opened;
    // Notes the address and answers true, as if a browser had opened it.
    Engine::Device::Of(world).SetBrowser([&](const std::string& url) { return opened.push_back(url), true; });
    Support::RunUntil(world, [&] { return platform->Account().Status() == AuthenticationStatus::Authenticated; });
    CrossPromoService& promo = *platform->Services().CrossPromo;
    const std::string view = services.Url() + "/cross-promo/open/seen";
    const CrossPromoCampaign campaign =
        Get(promo.CreateCampaign({"ships:production", "stratolance:production", "", view, {}}));
    const CrossPromoClickLink link = Get(promo.GenerateClickLink(campaign.Id, {}, 3600));
    // Asking again for the same campaign gives the existing link and not a second one.
    EXPECT_EQ(Get(promo.GenerateClickLink(campaign.Id, {}, 3600)), link);

    // This action comes straight from the game's server, without any step of a journey. Its
    // payload names the popup to show and, by its id, the link to open on a click.
    server->pushes(
        {.Actions = std::vector<Journeys::PlayerJourneyAction>{
             {"advertise",
              R"({"popupId": "other-game", "rewardMetadata": {"gems": 5}, "clickLinkId": ")" + link.Id + "\"}",
              "crossPromoReward", true}}});
    Support::RunUntil(world, [&] { return IsPopupShown(); });
    EXPECT_EQ(analytics->events["cross-promo:view"].size(), 1u);
    // Only the click on the advertisement opens the link. The click on the other popup opens
    // nothing, so a single address is noted.
    platform->Services().PopupOffers->Tool().OnPopupClicked("other-game");
    platform->Services().PopupOffers->Tool().OnPopupClicked("welcome");
    EXPECT_EQ(opened, std::vector<std::string>{link.ShortUrl});

    std::vector<std::string> installed;
    // The observer is registered before the installation is simulated, and heard has to stay in
    // scope for it to be called.
    const auto heard = promo.OnCrossPromoInstall([&](const std::vector<InstallEvent>& installs) {
        for (const InstallEvent& install : installs) installed.push_back(install.TenantId);
    });
    Get(promo.SimulateTargetInstallEvent(link));
    EXPECT_EQ(installed, std::vector<std::string>{"ships:production"});

    Build();
    // The link is found without being generated again, so it outlives the platform that made it,
    // until the cache is cleared.
    EXPECT_EQ(platform->Services().CrossPromo->GetClickLink(campaign.Id), link);
    // The new platform learns of the installation by itself; the test doesn't fetch it.
    Support::RunUntil(world, [&] { return !platform->Services().CrossPromo->Installs().empty(); });
    platform->Services().CrossPromo->ClearCache();
    EXPECT_FALSE(platform->Services().CrossPromo->GetClickLink(campaign.Id));
}
