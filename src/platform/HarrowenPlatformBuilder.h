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

/// Everything that one build is made of.
struct HarrowenPlatformBuild {
    HarrowenPlatformOptions platformOptions;
    /// Unset ones are not there: what needs them fails at once, without a word to the player.
    PlatformServiceHosts hosts;
    /// The account that the game knows the player by; empty for that of this installation.
    std::string playerAccountId;
    /// Empty: a folder of the environment in the world's data folder.
    std::filesystem::path storagePath;
    std::filesystem::path StoragePath() const;
    PlatformLoggerOptions loggerOptions;
    PlatformNetworkingOptions networkingOptions;
    TelemetryOptions telemetryOptions;
    PlatformAccountManagerOptions accountManagerOptions;
    TrackingTransparencyOptions trackingTransparencyOptions;
    std::vector<AuthenticationResultHandler> authenticationResultHandlers;

    /// What the game switched on.
    std::set<PlatformService> asked;
    /// The services that the game brought along.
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

/// Puts the platform together: its core, and the services that the game asks for. May build again once the last one has
/// ended.
class HarrowenPlatformBuilder {
public:
    /// Throws std::invalid_argument for options that name no game.
    explicit HarrowenPlatformBuilder(HarrowenPlatformOptions options);

    static bool IsAlreadyBuilt() { return HarrowenPlatform::SharedInstance() != nullptr; }

    /// Begins to log the account in, unless the options say otherwise. Throws std::logic_error while another one is
    /// there, std::invalid_argument for an account id that is no UUID; nothing is left behind then.
    std::unique_ptr<HarrowenPlatform> Build() const;

    HarrowenPlatformBuilder& WithServiceHosts(PlatformServiceHosts hosts);
    HarrowenPlatformBuilder& WithPlayer(std::string accountId);
    HarrowenPlatformBuilder& WithCustomStoragePath(std::filesystem::path folder);
    HarrowenPlatformBuilder& WithLoggerOptions(PlatformLoggerOptions options);
    HarrowenPlatformBuilder& WithNetworkingOptions(PlatformNetworkingOptions options = {});
    HarrowenPlatformBuilder& WithTelemetry(TelemetryOptions options);
    HarrowenPlatformBuilder& WithAccountManagerOptions(PlatformAccountManagerOptions options);
    HarrowenPlatformBuilder& WithTrackingTransparencyOptions(TrackingTransparencyOptions options);
    /// They hear of the result in the order in which they were added.
    HarrowenPlatformBuilder& WithAuthenticationResultHandler(AuthenticationResultHandler handler);

    /// Whoever asks for a service of platform/more/ hands over its MoreServices() as well: few games need them.
    HarrowenPlatformBuilder& WithServices(std::vector<ServiceRow> rows);
    /// The game's own; else the platform's.
    HarrowenPlatformBuilder& WithAnalytics(std::shared_ptr<IAnalytics> analytics);
    HarrowenPlatformBuilder& WithAnalytics(AnalyticsOptions options);
    HarrowenPlatformBuilder& WithAdjust(std::string token, AdjustOptions options = {});
    HarrowenPlatformBuilder& WithSingular() { return Ask(PlatformService::Singular); }
    HarrowenPlatformBuilder& WithDeepLink() { return Ask(PlatformService::DeepLink); }
    HarrowenPlatformBuilder& WithUserReport() { return Ask(PlatformService::UserReport); }
    HarrowenPlatformBuilder& WithMetagameConnection(std::string host, int port, const std::string& stack,
                                                    MetagameConnectionOptions options = {});
    HarrowenPlatformBuilder& WithPurchases(PurchasesOptions options);
    HarrowenPlatformBuilder& WithLeaderboards() { return Ask(PlatformService::Leaderboards); }
    /// Needs links.
    HarrowenPlatformBuilder& WithFriends(FriendsOptions options = {});
    HarrowenPlatformBuilder& WithClans(ClansOptions options = {});
    HarrowenPlatformBuilder& WithMailbox(MailboxOptions options = {});
    HarrowenPlatformBuilder& WithChat(ChatOptions options = {});
    /// For who may say which players chat where. The player's own chat isn't made by this.
    HarrowenPlatformBuilder& WithChatManagement(ChatManagementOptions options);
    /// Needs analytics. It starts once the account is logged in.
    HarrowenPlatformBuilder& WithWallet(WalletOptions options = {});
    /// The same. It brings the purchases for real money along, and sells there what its catalogue says.
    HarrowenPlatformBuilder& WithStore(Store::StoreOptions options = {});
    /// Popups, audiences and the player's journey need it.
    HarrowenPlatformBuilder& WithLiveOps(LiveOpsOptions options);
    HarrowenPlatformBuilder& WithPopupOffers(PopupOffersOptions options);

    HarrowenPlatformBuilder& WithAudience() { return Ask(PlatformService::Audience); }
    HarrowenPlatformBuilder& WithConfiguration(ConfigurationOptions options = {});
    /// The older configuration service. Analytics are needed too.
    HarrowenPlatformBuilder& WithRemoteConfig(RemoteConfigOptions options = {});
    /// What that service says of tests.
    HarrowenPlatformBuilder& WithABTest(ABTestOptions options = {});
    /// Analytics are needed too.
    HarrowenPlatformBuilder& WithNotificationCenter(Notifications::NotificationCenterOptions options);
    /// Films testers and sends it to the play-test service: never without their knowledge. Analytics are needed too.
    HarrowenPlatformBuilder& WithPlaytest(Playtest::PlaytestOptions options = {});

    /// Needs live-ops, popups and a connection to the game's server.
    HarrowenPlatformBuilder& WithPlayerJourney(PlayerJourneyOptions options = {});
    /// Advertises by itself where there are journeys and popups.
    HarrowenPlatformBuilder& WithCrossPromo() { return Ask(PlatformService::CrossPromo); }

private:
    HarrowenPlatformBuilder& Ask(PlatformService service);
    /// In the order of their table. Gives the names of all services, as analytics get them.
    std::string MakeOptionalServices(HarrowenPlatform& platform) const;

    HarrowenPlatformBuild build;
};

}  // namespace Harrowen::Platform
