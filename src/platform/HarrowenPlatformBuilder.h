#pragma once

#include <set>

#include "platform/HarrowenPlatform.h"
#include "platform/ServiceRow.h"
#include "platform/api/ChatOptions.h"
#include "platform/api/PlatformService.h"
#include "platform/api/ServiceOptions.h"
#include "platform/api/configuration/ABTest.h"
#include "platform/api/notifications/NotificationCenterOptions.h"
#include "platform/services/analytics/Analytics.h"
#include "platform/services/metagameconnection/MetagameConnection.h"
#include "platform/services/playtest/PlaytestOptions.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// All settings from which HarrowenPlatformBuilder builds a platform.
struct HarrowenPlatformBuild {
    HarrowenPlatformOptions platformOptions;
    /// Addresses of the platform's services. Requests to a service without an address fail immediately, and the player
    /// sees no error.
    PlatformServiceHosts hosts;
    /// Account id that the game chose for the player. Empty to use the account stored on this device.
    std::string playerAccountId;
    /// Folder for the platform's files. If empty, StoragePath() returns a folder named after the environment, in the
    /// world's data folder.
    std::filesystem::path storagePath;
    std::filesystem::path StoragePath() const;
    PlatformLoggerOptions loggerOptions;
    PlatformNetworkingOptions networkingOptions;
    TelemetryOptions telemetryOptions;
    PlatformAccountManagerOptions accountManagerOptions;
    TrackingTransparencyOptions trackingTransparencyOptions;
    std::vector<AuthenticationResultHandler> authenticationResultHandlers;

    /// Optional services that the game enabled.
    std::set<PlatformService> asked;
    /// Describes the services added with WithServices().
    std::vector<ServiceRow> more;
    bool shouldUseRemoteConfig = false, shouldUseABTest = false;

    std::shared_ptr<IAnalytics> analytics;
    AnalyticsOptions analyticsOptions;
    AdjustOptions adjustOptions;
    MetagameConnectionOptions metagameConnectionOptions;
    PurchasesOptions purchasesOptions;
    WalletOptions walletOptions;
    Store::StoreOptions storeOptions;
    std::optional<LiveOpsOptions> liveOpsOptions;
    PopupOffersOptions popupOffersOptions;
    PlayerJourneyOptions playerJourneyOptions;
    FriendsOptions friendsOptions;
    ClansOptions clansOptions;
    MailboxOptions mailboxOptions;
    std::optional<ChatOptions> chatOptions;
    std::optional<ChatManagementOptions> chatManagementOptions;
    ConfigurationOptions configurationOptions;
    RemoteConfigOptions remoteConfigOptions;
    ABTestOptions abTestOptions;
    Notifications::NotificationCenterOptions notificationCenterOptions;
    Playtest::PlaytestOptions playtestOptions;
};

/// Builds the platform: its core, and the optional services that the game enables. Can build another one after the
/// previous platform was destroyed.
class HarrowenPlatformBuilder {
public:
    /// Throws std::invalid_argument if the options have no project id or an invalid environment.
    explicit HarrowenPlatformBuilder(HarrowenPlatformOptions options);

    static bool IsAlreadyBuilt() { return HarrowenPlatform::SharedInstance() != nullptr; }

    /// Builds the platform and, unless the options disable it, starts logging the account in. Throws std::logic_error
    /// if a platform exists already, and std::invalid_argument if the account id isn't a UUID. Nothing is built if it
    /// throws.
    std::unique_ptr<HarrowenPlatform> Build() const;

    HarrowenPlatformBuilder& WithServiceHosts(PlatformServiceHosts hosts);
    HarrowenPlatformBuilder& WithPlayer(std::string accountId);
    HarrowenPlatformBuilder& WithCustomStoragePath(std::filesystem::path folder);
    HarrowenPlatformBuilder& WithLoggerOptions(PlatformLoggerOptions options);
    HarrowenPlatformBuilder& WithNetworkingOptions(PlatformNetworkingOptions options = {});
    HarrowenPlatformBuilder& WithTelemetry(TelemetryOptions options);
    HarrowenPlatformBuilder& WithAccountManagerOptions(PlatformAccountManagerOptions options);
    HarrowenPlatformBuilder& WithTrackingTransparencyOptions(TrackingTransparencyOptions options);
    /// Handlers are called in the order in which they were added.
    HarrowenPlatformBuilder& WithAuthenticationResultHandler(AuthenticationResultHandler handler);

    /// Makes services available that aren't part of this module. Pass MoreServices() to enable a service of
    /// platform/more/.
    HarrowenPlatformBuilder& WithServices(std::vector<ServiceRow> rows);
    /// Sends events to the game's own analytics instead of the platform's.
    HarrowenPlatformBuilder& WithAnalytics(std::shared_ptr<IAnalytics> analytics);
    HarrowenPlatformBuilder& WithAnalytics(AnalyticsOptions options);
    HarrowenPlatformBuilder& WithAdjust(std::string token, AdjustOptions options = {});
    HarrowenPlatformBuilder& WithSingular() { return Enable(PlatformService::Singular); }
    HarrowenPlatformBuilder& WithDeepLink() { return Enable(PlatformService::DeepLink); }
    HarrowenPlatformBuilder& WithUserReport() { return Enable(PlatformService::UserReport); }
    HarrowenPlatformBuilder& WithMetagameConnection(std::string host, int port, const std::string& stack,
                                                    MetagameConnectionOptions options = {});
    HarrowenPlatformBuilder& WithPurchases(PurchasesOptions options);
    HarrowenPlatformBuilder& WithLeaderboards() { return Enable(PlatformService::Leaderboards); }
    /// Requires WithDeepLink.
    HarrowenPlatformBuilder& WithFriends(FriendsOptions options = {});
    HarrowenPlatformBuilder& WithClans(ClansOptions options = {});
    HarrowenPlatformBuilder& WithMailbox(MailboxOptions options = {});
    HarrowenPlatformBuilder& WithChat(ChatOptions options = {});
    /// Enables ChatManagementClient, which decides which players may use which chat rooms. Doesn't create the player's
    /// own chat client. Never enable it in builds for players.
    HarrowenPlatformBuilder& WithChatManagement(ChatManagementOptions options);
    /// Requires WithAnalytics. The wallet starts once the account is logged in.
    HarrowenPlatformBuilder& WithWallet(WalletOptions options = {});
    /// Requires WithAnalytics. The store starts once the account is logged in. Includes real-money purchases, so it
    /// replaces WithPurchases.
    HarrowenPlatformBuilder& WithStore(Store::StoreOptions options = {});
    /// Sets the credentials that popups, audiences and the player journey require.
    HarrowenPlatformBuilder& WithLiveOps(LiveOpsOptions options);
    HarrowenPlatformBuilder& WithPopupOffers(PopupOffersOptions options);

    HarrowenPlatformBuilder& WithAudience() { return Enable(PlatformService::Audience); }
    HarrowenPlatformBuilder& WithConfiguration(ConfigurationOptions options = {});
    /// Enables the older configuration service. Requires WithAnalytics.
    HarrowenPlatformBuilder& WithRemoteConfig(RemoteConfigOptions options = {});
    /// Enables A/B tests, which the older configuration service delivers. Requires WithRemoteConfig.
    HarrowenPlatformBuilder& WithABTest(ABTestOptions options = {});
    /// Requires WithAnalytics.
    HarrowenPlatformBuilder& WithNotificationCenter(Notifications::NotificationCenterOptions options);
    /// Records testers while they play and uploads the recordings, so only use it with their knowledge. Requires
    /// WithAnalytics.
    HarrowenPlatformBuilder& WithPlaytest(Playtest::PlaytestOptions options = {});

    /// Requires WithAnalytics, WithLiveOps and WithPopupOffers. Also requires WithMetagameConnection, unless the
    /// options contain a connection to the game's server.
    HarrowenPlatformBuilder& WithPlayerJourney(PlayerJourneyOptions options = {});
    /// Promotes the studio's other games. If the player journey and popups are enabled, advertisements are shown
    /// automatically. Requires WithAnalytics.
    HarrowenPlatformBuilder& WithCrossPromo() { return Enable(PlatformService::CrossPromo); }

private:
    HarrowenPlatformBuilder& Enable(PlatformService service);
    /// Creates the enabled services, each after those that it needs. Returns the names of all services, separated by
    /// semicolons, for analytics.
    std::string MakeOptionalServices(HarrowenPlatform& platform) const;

    HarrowenPlatformBuild build;
};

}  // namespace Harrowen::Platform
