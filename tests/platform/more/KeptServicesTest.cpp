/*
 * Keeps service objects of a destroyed platform and calls them twice, first while there is no
 * platform and then while another player is logged in. The tests copy the service pointers they
 * need, reset the platform and repeat the same calls in both rounds. Configuration, player
 * reports, clans and friend lists go on for the player they were made for, while deep links,
 * notifications, remote configuration and cross promotion answer with failures or with what they
 * already had. The platforms built by LogIn share one server, one device and one analytics object,
 * which is where a kept service could disturb the next player.
 */
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/more/MoreServices.h"
#include "platform/more/clans/ClanBuilder.h"
#include "platform/more/clans/ClansCenter.h"
#include "platform/more/configuration/ConfigurationManager.h"
#include "platform/more/crosspromo/CrossPromoService.h"
#include "platform/more/friends/FriendsService.h"
#include "platform/more/notifications/NotificationCenter.h"
#include "platform/more/remoteconfig/RemoteConfig.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "platform/services/userreport/UserReport.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

using namespace Harrowen::Platform;

namespace {

/// A game that keeps services of a platform that was destroyed, while the next player uses a new one.
struct KeptServicesTest : testing::Test {
    // The order of the members matters: the folder comes from the world and the server's file from
    // the folder. On destruction the platform goes before the analytics, the server and the world
    // that it uses.
    Engine::World world;
    const std::filesystem::path data = world.Options().data;
    Stratolance::LocalServices server{data / "services.json"};
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();
    const std::string previous = Engine::NewUuid(), next = Engine::NewUuid();
    std::unique_ptr<HarrowenPlatform> platform;

    KeptServicesTest() {
        Write("settings/DeepLinkConfig.json", R"({"domains": ["go.example.com"]})");
        Write("configuration/scopes/client-config.json", R"({"speed": 7})");
        Write("configuration/remote-config.json", R"({"speed": 7})");
        // Answers scheduleNotification with 1, 2 and so on, a different number for each
        // notification, and other methods with an empty value.
        Engine::Device::Of(world).SetClass(Notifications::NotificationManagerClass, [this](auto method, auto&&...) {
            return method == "scheduleNotification" ? Engine::Json(++notifications) : Engine::Json();
        });
    }
    void Write(const char* name, const char* text) const {
        std::filesystem::create_directories((data / name).parent_path());
        Engine::ReplaceFile(data / name, text);
    }
    // Destroys the old platform before it builds the new one, because the assignment alone would
    // let both exist for a while. The returned reference must not be used after the next LogIn or
    // reset, so tests first copy the pointers they want to keep.
    const OptionalServices& LogIn(const std::string& player) {
        platform.reset();
        PlatformServiceHosts hosts;
        for (std::string* host :
             {&hosts.AuthenticationHost, &hosts.UserReportHost, &hosts.DeepLinkHost, &hosts.ConfigurationHost,
              &hosts.RemoteConfigHost, &hosts.FriendsHost, &hosts.ClansHost, &hosts.ClanRecommendationHost}) {
            *host = server.Url();
        }
        platform = HarrowenPlatformBuilder(HarrowenPlatformOptions())
                       .WithPlayer(player)
                       .WithServices(MoreServices())
                       .WithServiceHosts(hosts)
                       .WithAnalytics(analytics)
                       .WithDeepLink()
                       .WithUserReport()
                       .WithFriends()
                       .WithClans()
                       .WithConfiguration()
                       .WithRemoteConfig()
                       .WithCrossPromo()
                       .WithNotificationCenter({})
                       .Build();
        // Waits here so that a test can create a clan as soon as LogIn returns.
        Support::RunUntil(world, [&] { return platform->Services().Clans->IsInitialized(); });
        return platform->Services();
    }
    // Runs the world until the task is done and drops its value. The default argument is evaluated
    // at the call, so Await gets the place in the test and not this one.
    template <class T>
    bool Works(const Engine::Task<Result<T>>& task, Support::Place place = Support::Place::current()) {
        return Support::Await(world, task, place).IsSuccessful();
    }
    int notifications = 0;
};

}  // namespace

TEST_F(KeptServicesTest, SomeGoOnForTheirPlayer) {
    const OptionalServices& services = LogIn(previous);
    const auto configuration = services.Configuration;
    const auto reports = services.UserReport;
    const auto clans = services.Clans;
    const auto friends = services.Friends;
    // The clan is founded while its player is still logged in. That makes them its owner, and the
    // later UpdateClan succeeds only if the kept service still acts for them.
    const auto founding = clans->CreateClan(Clans::ClanBuilder("Wolves").Build());
    const Clans::Clan wolves = Support::Await(world, founding).Value();
    platform.reset();
    for (const bool hasNextPlayer : {false, true}) {
        if (hasNextPlayer) LogIn(next);
        EXPECT_TRUE(Works(configuration->FetchScopes({"client-config"})));
        EXPECT_TRUE(Works(reports->SendPlayerReport({}, next, "Foe")));
        EXPECT_TRUE(Works(clans->UpdateClan(wolves))) << "only its owner may change a clan";
        // Requests go on, but a kept service can't be started again, neither without a platform
        // nor beside a new one.
        EXPECT_FALSE(clans->Initialize().IsSuccessful());
        EXPECT_TRUE(Works(friends->ListAllRelationships()));
        EXPECT_FALSE(Works(friends->GenerateInviteLink(false)));
    }
}

TEST_F(KeptServicesTest, OthersEndWithThePlatform) {
    using namespace Notifications;
    const Notification soon = NotificationBuilder::Create("Ready", "The jet is ready")
                                  .WithDateTimeTrigger(world.Time().UtcNow().AddDays(1))
                                  .Build()
                                  .Value();
    const OptionalServices& services = LogIn(previous);
    const auto links = services.DeepLink;
    const auto center = services.NotificationCenter;
    const auto config = services.RemoteConfig;
    const auto promotions = services.CrossPromo;
    // Waits for the served 7, which differs from the default 0, so that the same read at the end
    // of each round shows whether the loaded value was kept.
    Support::RunUntil(world, [&] { return config->Get("speed", 0) == 7; });
    platform.reset();
    for (const bool hasNextPlayer : {false, true}) {
        std::string scheduled;
        if (hasNextPlayer) scheduled = LogIn(next).NotificationCenter->ScheduleLocalNotification(soon).Value();
        // Sends the game to the background and back and opens a link, so that kept services which
        // still listened to such events would react to them.
        world.OnPause(true);
        world.RunFor(700);
        world.OnPause(false);
        world.OnOpenedByLink("https://go.example.com/x");

        // Calls without a result, like this one, only have to return.
        links->ProcessDeepLink("x");
        EXPECT_FALSE(Works(links->GenerateLink("invite", {})));
        EXPECT_FALSE(Works(links->SendInstallEvent(true)));
        EXPECT_FALSE(Works(links->DeleteInstalls()));

        EXPECT_EQ(center->AuthorizationStatus(), AuthorizationStatus::Denied);
        center->RequestAuthorization();
        EXPECT_FALSE(center->ScheduleLocalNotification(soon).IsSuccessful());
        EXPECT_FALSE(Works(center->PreloadRemoteImageURLs({server.Url()}).at(0)));
        center->CancelAllScheduledNotifications();
        if (hasNextPlayer) {
            EXPECT_FALSE(center->CancelScheduledNotification(scheduled).IsSuccessful());
            // The same id fails at the kept center and then succeeds at the new one, so the kept
            // center's CancelAllScheduledNotifications didn't remove the next player's
            // notification either.
            EXPECT_TRUE(platform->Services().NotificationCenter->CancelScheduledNotification(scheduled).IsSuccessful());
        }

        config->ForceUpdate();
        EXPECT_FALSE(config->UpdateLocalConfig("{}"));
        EXPECT_TRUE(config->GetQueryParameters().empty());
        EXPECT_EQ(config->Get("speed", 0), 7);

        CrossPromoClickLink link;
        link.ShortUrl = link.TargetTenantId = "ships:production";
        promotions->OnView(link);
        promotions->OnClick(link);
        EXPECT_FALSE(promotions->IsTargetAppInstalled(link));
        EXPECT_FALSE(promotions->GetClickLink("ships"));
        EXPECT_FALSE(Works(promotions->GenerateClickLink("ships", {}, 60)));
        EXPECT_FALSE(Works(promotions->FetchInstalls()));
        EXPECT_FALSE(Works(promotions->SimulateTargetInstallEvent(link)));
        EXPECT_FALSE(Works(promotions->CreateCampaign({})));
    }
    // Both rounds clicked on a link through the kept service, and both platforms report to this
    // object, so a click sent by either would be found here.
    EXPECT_FALSE(analytics->events.contains("cross-promo:click"));
}

TEST_F(KeptServicesTest, RequestsThatWaitForTheLoginFailWhenThePlatformEnds) {
    PlatformServiceHosts hosts;  // no player can log in without an AuthenticationHost
    hosts.FriendsHost = server.Url();
    platform = HarrowenPlatformBuilder(HarrowenPlatformOptions())
                   .WithServices(MoreServices())
                   .WithServiceHosts(hosts)
                   .WithDeepLink()
                   .WithFriends()
                   .Build();
    const auto friends = platform->Services().Friends;
    // Starts before any login, so the request has to wait for one.
    const auto listing = friends->ListAllRelationships();
    world.RunFor(5);
    EXPECT_FALSE(listing.Done());
    platform.reset();
    // The end of the platform completes the waiting request with a failure; a task that stayed
    // open would never let Await return. The next line checks that a new request fails too instead
    // of waiting.
    EXPECT_FALSE(Works(listing));
    EXPECT_FALSE(Works(friends->ListAllRelationships()));
}
