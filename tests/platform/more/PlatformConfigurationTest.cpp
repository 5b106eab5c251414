/*
 * Builds platforms from local services and follows what they load and show. The first test fetches
 * configuration, audiences and A/B tests, registers a push token, and then builds a second
 * platform that can't reach its hosts and has to live on what the first one stored. This works
 * because both use the same world and its data folder. The second test follows one notification
 * from its scheduling over the desktop to the player's click, and checks that a further
 * notification center knows of the click without reporting the notification again.
 */
#include <gmock/gmock.h>

#include "engine/base/Files.h"
#include "engine/device/DesktopNotifications.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/Support.h"
#include "platform/more/MoreServices.h"
#include "platform/more/abtest/ABTest.h"
#include "platform/more/audience/Audiences.h"
#include "platform/more/configuration/ConfigurationManager.h"
#include "platform/more/notifications/NotificationCenter.h"
#include "platform/more/remoteconfig/RemoteConfig.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"
#include "support/desktop/Desktop.h"

using namespace Harrowen::Platform;

namespace {

/// A small game that requests its configuration and the services that depend on it.
struct PlatformConfigurationTest : testing::Test {
    Engine::World world;
    // The constructor writes its answers into this folder before a test builds a platform, so the
    // first request already finds them.
    const std::filesystem::path data = world.Options().data, served = data / "configuration";
    Stratolance::LocalServices services{data / "services.json"};
    std::shared_ptr<Support::RememberedAnalytics> analytics = std::make_shared<Support::RememberedAnalytics>();

    PlatformConfigurationTest() {
        Write(data / "settings/ConfigurationCacheKeys.json",
              R"({"Key": "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=",
                  "InitializationVector": "AAAAAAAAAAAAAAAAAAAAAA=="})");
        Write(served / "scopes/client-config.json", R"({"speed": 7})");
        // This entry comes back as "wings:1=B" in the first test: name, version and group.
        Write(served / "remote-config.json",
              R"({"DravoABTests": {"tests": [{"name": "wings", "group": "B", "version": 1}]}})");
        Write(served / "audiences.json", R"({"segments": [{"id": 7}]})");
    }
    static void Write(const std::filesystem::path& file, const char* text) {
        std::filesystem::create_directories(file.parent_path());
        Engine::ReplaceFile(file, text);
    }
    // Gives a builder with the hosts, services and analytics that both tests need; the test adds
    // the services it wants and calls Build. One address goes to the listed hosts, so a test can
    // cut them all off by passing an address where nothing answers.
    HarrowenPlatformBuilder Builder(const std::string& url) const {
        PlatformServiceHosts hosts;
        for (std::string* host : {&hosts.AuthenticationHost, &hosts.ConfigurationHost, &hosts.RemoteConfigHost,
                                  &hosts.AudienceHost, &hosts.ExperimentsHost, &hosts.PushApiHost}) {
            *host = url;
        }
        HarrowenPlatformBuilder builder{HarrowenPlatformOptions()};
        builder.WithServices(MoreServices()).WithServiceHosts(hosts).WithAnalytics(analytics);
        return builder;
    }
};

TEST_F(PlatformConfigurationTest, LoadsTheServicesConfiguration) {
    std::vector<bool> initialized;
    ConfigurationOptions options;
    // Stores true for a start without an error, since an empty exception_ptr means that nothing
    // was thrown. A list also shows whether the callback was called more than once.
    options.Initialized = [&](const std::exception_ptr& error) { initialized.push_back(!error); };
    auto platform = Builder(services.Url())
                        .WithConfiguration(options)
                        .WithRemoteConfig()
                        .WithABTest()
                        .WithLiveOps({42, "token"})
                        .WithAudience()
                        .Build();
    // Checked without running the world first, so the event has to be recorded by the time Build
    // returns.
    EXPECT_THAT(analytics->events["PlatformSDKInitialized"][0]["enabled_services"],
                testing::EndsWith(";Configuration;Audience"));

    const auto fetching = platform->Services().Configuration->FetchScopes({"client-config"});
    EXPECT_EQ(Support::Await(world, fetching).Value().GetConfigScope("client-config")->RawScope["speed"], 7);
    const auto evaluating = platform->Services().Audiences->Fetch({});
    EXPECT_EQ(Support::Await(world, evaluating).Value().at(0).Id, 7);
    // The tests arrive some time after the platform is built, so wait for the first one before
    // reading it.
    Support::RunUntil(world, [&] { return !platform->Services().ABTest->GetTests().empty(); });
    EXPECT_EQ(platform->Services().ABTest->GetTests()[0].ToString(), "wings:1=B");
    // Exactly one call, and without an error, although the scopes were also fetched by hand.
    EXPECT_THAT(initialized, testing::ElementsAre(true));
    // Works directly on the network client of the platform, so its request is awaited before the
    // platform is reset.
    const Notifications::PushApiClient push(platform->NetworkClient());
    const auto registering = push.RegisterDeviceToken(PlatformType::Android, "game:alpha", {.Token = "token"});
    EXPECT_TRUE(Support::Await(world, registering).IsSuccessful());

    // The next run can't reach the services.
    platform.reset();
    // A single attempt keeps the test from waiting for repeated requests that can't succeed.
    platform = Builder("http://127.0.0.1:1")
                   .WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1})
                   .WithConfiguration({})
                   .WithRemoteConfig()
                   .Build();
    const auto again = platform->Services().Configuration->FetchScopes({"client-config"});
    const auto* scope = Support::Await(world, again).Value().GetConfigScope("client-config");
    EXPECT_EQ(scope->RawScope["speed"], 7);
    // The value alone couldn't tell a stored scope from a served one, as both are 7, so the source
    // is checked as well.
    EXPECT_EQ(scope->ConfigSource, Configuration::ConfigSource::DiskCache);
    // Nothing waits for the remote configuration here: the stored test has to be readable without
    // an answer from the host.
    EXPECT_EQ(platform->Services().RemoteConfig->Get<ABTestConfig>("DravoABTests").tests->size(), 1u);
}

TEST_F(PlatformConfigurationTest, NotifiesThePlayerOnTheirDesktop) {
    using namespace Notifications;
    Support::Desktop desktop;
    // Set before the platform is built, so that its notifications go to the desktop of this test.
    Engine::DesktopNotifications::Of(world).SetBusAddress(desktop.BusAddress());
    const auto platform = Builder(services.Url())
                              .WithNotificationCenter(
                                  NotificationCenterOptions::WithAnalytics(true, {{"news", "News", "All that is new"}}))
                              .Build();
    NotificationCenter& center = *platform->Services().NotificationCenter;
    // The trigger is the present time, so the notification is due at once. It has two ids: "jet"
    // is chosen by the game, and the one returned by ScheduleLocalNotification is what the
    // analytics report as unique_id.
    const auto notification = NotificationBuilder::Create("Ready", "The jet is ready")
                                  .WithDateTimeTrigger(world.Time().UtcNow())
                                  .WithCustomId("jet")
                                  .Build();
    const std::string id = center.ScheduleLocalNotification(notification.Value()).Value();
    Support::RunUntil(world, [&] {
        desktop.Notifications();
        return analytics->events.contains("notifications:NotificationOpened");
    });
    ASSERT_EQ(desktop.Notifications().size(), 1u);
    EXPECT_EQ(desktop.Notifications()[0].text, "The jet is ready");
    EXPECT_EQ(analytics->events["notifications:NotificationDelivered"][0]["unique_id"], id);
    // The event NotificationOpened was already recorded when the notification was shown, but the
    // last interaction stays empty until the player clicks.
    EXPECT_FALSE(center.TryGetLastInteractedNotification());
    // The desktop has its own id for what it shows, which is neither "jet" nor the scheduled id.
    desktop.Click(desktop.Notifications()[0].id);
    Support::RunUntil(world, [&] { return center.TryGetLastInteractedNotification().has_value(); });
    EXPECT_EQ(center.TryGetLastInteractedNotification()->CustomId, "jet");
    // It was reported when it was shown, so the platform of the next player doesn't report it again.
    const NotificationCenterOptions options;
    const PlatformLogger& logger = platform->Logger();
    // Made from the parts of the same platform, but as a new object, so it can know of the click
    // only from something kept outside the first center.
    const NotificationCenter next({platform->NetworkClient(), logger, platform->Identification(),
                                   platform->DeviceInfo(), platform->TrackingTransparency(), platform->Account()},
                                  analytics, options);
    EXPECT_TRUE(next.TryGetLastInteractedNotification());
    EXPECT_EQ(analytics->events["notifications:NotificationOpened"].size(), 1u);
}

}  // namespace
