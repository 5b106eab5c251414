#pragma once

#include <set>

#include "platform/HarrowenPlatform.h"
#include "platform/api/PlatformService.h"
#include "platform/api/ServiceOptions.h"
#include "platform/api/notifications/NotificationCenterOptions.h"
#include "platform/services/adjust/Adjust.h"
#include "platform/services/analytics/Analytics.h"
#include "platform/services/metagameconnection/MetagameConnection.h"
#include "platform/services/purchases/PurchaseTypes.h"
#include "platform/services/wallet/WalletTypes.h"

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
    PlatformLoggerOptions loggerOptions;
    PlatformNetworkingOptions networkingOptions;
    TelemetryOptions telemetryOptions;
    PlatformAccountManagerOptions accountManagerOptions;
    TrackingTransparencyOptions trackingTransparencyOptions;
    std::vector<AuthenticationResultHandler> authenticationResultHandlers;

    /// What the game switched on.
    std::set<PlatformService> asked;
    bool shouldUseRemoteConfig = false, shouldUseABTest = false;

    std::shared_ptr<IAnalytics> analytics;
    AnalyticsOptions analyticsOptions;
    AdjustOptions adjustOptions;
    MetagameConnectionOptions metagameConnectionOptions;
    PurchasesOptions purchasesOptions;
    WalletOptions walletOptions;
    std::optional<LiveOpsOptions> liveOpsOptions;
    PopupOffersOptions popupOffersOptions;
    PlayerJourneyOptions playerJourneyOptions;
    FriendsOptions friendsOptions;
    ConfigurationOptions configurationOptions;
    RemoteConfigOptions remoteConfigOptions;
    Notifications::NotificationCenterOptions notificationCenterOptions;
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
    /// Needs analytics. It starts once the account is logged in.
    HarrowenPlatformBuilder& WithWallet(WalletOptions options = {});
    /// Popups, audiences and the player's journey need it.
    HarrowenPlatformBuilder& WithLiveOps(LiveOpsOptions options);

    // Nothing of these is here yet: a build says so and goes on without them.
    HarrowenPlatformBuilder& WithPopupOffers(PopupOffersOptions options);
    HarrowenPlatformBuilder& WithPlayerJourney(PlayerJourneyOptions options = {});
    HarrowenPlatformBuilder& WithFriends(FriendsOptions options);
    HarrowenPlatformBuilder& WithConfiguration(ConfigurationOptions options);
    HarrowenPlatformBuilder& WithRemoteConfig(RemoteConfigOptions options = {});
    HarrowenPlatformBuilder& WithABTest();
    HarrowenPlatformBuilder& WithNotificationCenter(Notifications::NotificationCenterOptions options);
    HarrowenPlatformBuilder& WithAudience() { return Ask(PlatformService::Audience); }
    HarrowenPlatformBuilder& WithChat() { return Ask(PlatformService::Chat); }
    HarrowenPlatformBuilder& WithClans() { return Ask(PlatformService::Clans); }
    HarrowenPlatformBuilder& WithCrossPromo() { return Ask(PlatformService::CrossPromo); }
    HarrowenPlatformBuilder& WithLeaderboards() { return Ask(PlatformService::Leaderboards); }
    HarrowenPlatformBuilder& WithMailbox() { return Ask(PlatformService::Mailbox); }
    HarrowenPlatformBuilder& WithPlaytest() { return Ask(PlatformService::Playtest); }
    HarrowenPlatformBuilder& WithStore() { return Ask(PlatformService::Store); }
    HarrowenPlatformBuilder& WithWallet() { return Ask(PlatformService::Wallet); }

private:
    HarrowenPlatformBuilder& Ask(PlatformService service);
    /// In the order of their table. Gives the names of all services, as analytics get them.
    std::string MakeOptionalServices(HarrowenPlatform& platform) const;

    HarrowenPlatformBuild build;
};

}  // namespace Harrowen::Platform
