#pragma once

#include "platform/Runtime/HarrowenPlatform.h"
#include "platform/Runtime/Services/Adjust/Adjust.h"
#include "platform/Runtime/Services/Analytics/Analytics.h"
#include "platform/Runtime/Services/MetagameConnection/MetagameConnection.h"
#include "platform/Runtime/Services/Purchases/PurchaseTypes.h"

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
    std::vector<AuthenticationResultHandler> authenticationResultHandlers;

    // Each switches a service on
    std::shared_ptr<IAnalytics> analytics;
    std::optional<AnalyticsOptions> analyticsOptions;
    std::optional<AdjustOptions> adjustOptions;
    bool shouldUseSingular = false, shouldUseDeeplink = false, shouldUseUserReport = false;
    std::optional<MetagameConnectionOptions> metagameConnectionOptions;
    std::optional<PurchasesOptions> purchasesOptions;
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
    /// They hear of the result in the order in which they were added.
    HarrowenPlatformBuilder& WithAuthenticationResultHandler(AuthenticationResultHandler handler);

    /// The game's own; else the platform's.
    HarrowenPlatformBuilder& WithAnalytics(std::shared_ptr<IAnalytics> analytics);
    HarrowenPlatformBuilder& WithAnalytics(AnalyticsOptions options);
    HarrowenPlatformBuilder& WithAdjust(std::string token, AdjustOptions options = {});
    HarrowenPlatformBuilder& WithSingular();
    HarrowenPlatformBuilder& WithDeepLink();
    HarrowenPlatformBuilder& WithUserReport();
    HarrowenPlatformBuilder& WithMetagameConnection(std::string host, int port, const std::string& stack,
                                                    MetagameConnectionOptions options = {});
    HarrowenPlatformBuilder& WithPurchases(PurchasesOptions options);

private:
    /// In the order of their table. Gives the names of all services, as analytics get them.
    std::string MakeOptionalServices(HarrowenPlatform& platform) const;

    HarrowenPlatformBuild build;
};

}  // namespace Harrowen::Platform
