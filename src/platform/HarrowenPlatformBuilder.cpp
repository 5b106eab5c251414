/*
 * Collects the settings for a Harrowen platform and turns them into a running instance. The
 * constructor checks the basic options, the chained With methods write into the shared `build`
 * member, and Build() hands that to a new HarrowenPlatform before creating the optional services.
 * Most setters replace what an earlier call stored, so the last call wins. Setters for optional
 * services also call Enable(), which only records the wish; whether and in which order a service
 * is created is decided in MakeOptionalServices().
 */
#include "platform/HarrowenPlatformBuilder.h"

#include "engine/base/EnumNames.h"

namespace Harrowen::Platform {

HarrowenPlatformBuilder::HarrowenPlatformBuilder(HarrowenPlatformOptions options) {
    if (options.ProjectId.empty()) {
        throw std::invalid_argument(
            "Harrowen Platform cannot be built if one or more of 'HarrowenPlatformOptions' fields are null. The "
            "Harrowen "
            "Platform API will explicitly state when a field or parameter is nullable. Aborting Harrowen Platform's "
            "initialization.");
    }
    // An enum variable can hold a number that matches none of its enumerators, for example after a
    // cast. The name lookup then gives an empty string, and the value is rejected before the
    // logger defaults are chosen from it.
    if (Engine::EnumName(options.Environment).empty()) {
        throw std::invalid_argument("Invalid 'PlatformEnvironment'. Aborting Harrowen Platform's initialization.");
    }
    // Reads the environment from `options`, so it comes before the move below. WithLoggerOptions()
    // replaces these defaults as a whole.
    build.loggerOptions = PlatformLoggerOptions::DefaultOptions(options.Environment);
    build.platformOptions = std::move(options);
}

// Creates the core first, because the optional services are built from its logger, network client
// and identification. Analytics is one of those optional services, so the event that reports the
// initialization can only be sent at the end.
std::unique_ptr<HarrowenPlatform> HarrowenPlatformBuilder::Build() const {
    if (IsAlreadyBuilt()) {
        throw std::logic_error(
            "The Harrowen Platform SDK can only be initialized once. Aborting Harrowen Platform's initialization.");
    }
    // The clock counts real seconds. The measured span covers the core and the optional services,
    // and the difference is multiplied by 1000 for the histogram: 0.25 s is recorded as 250 ms.
    Engine::Clock& clock = Engine::World::Current().Time();
    const double start = clock.RealSinceStart();
    auto platform = std::make_unique<HarrowenPlatform>(build);
    const PlatformIdentification& who = platform->Identification();
    platform->Logger().LogInfo("Building Platform instance for project " + who.ProjectId() + " on " +
                               std::string(ToLowercaseString(who.Environment())) + " environment");
    const std::string enabledServices = MakeOptionalServices(*platform);
    platform->Metrics()
        .CreateHistogram("harrowen.platform.sdk.build_time", "the build time of the Platform SDK in milliseconds", "ms")
        ->Observe((clock.RealSinceStart() - start) * 1000);
    platform->Logger().LogInfo("Finished building Platform instance");
    // Null if the game didn't enable analytics. The platform is complete without it, so this only
    // costs the event and leaves a warning in the log.
    if (const auto& analytics = platform->Services().Analytics) {
        analytics->SendEvent(
            "PlatformSDKInitialized",
            {{"enabled_services", enabledServices}, {"sdk_version", PlatformIdentification::PLATFORM_VERSION}}, false);
    } else {
        platform->Logger().LogWarning("Analytics is null. Cannot send analytics event tracking enabled services");
    }
    // The caller owns the platform. As long as it exists, IsAlreadyBuilt() makes another Build()
    // throw.
    return platform;
}

HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithServiceHosts(PlatformServiceHosts hosts) {
    build.hosts = std::move(hosts);
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithPlayer(std::string accountId) {
    build.playerAccountId = std::move(accountId);
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithCustomStoragePath(std::filesystem::path folder) {
    build.storagePath = std::move(folder);
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithLoggerOptions(PlatformLoggerOptions options) {
    build.loggerOptions = options;
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithNetworkingOptions(PlatformNetworkingOptions options) {
    build.networkingOptions = options;
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithTelemetry(TelemetryOptions options) {
    build.telemetryOptions = std::move(options);
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithAccountManagerOptions(PlatformAccountManagerOptions options) {
    build.accountManagerOptions = std::move(options);
    return *this;
}
// Appends instead of replacing, so calling this twice registers both handlers.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithAuthenticationResultHandler(AuthenticationResultHandler handler) {
    build.authenticationResultHandlers.push_back(std::move(handler));
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithTrackingTransparencyOptions(TrackingTransparencyOptions options) {
    build.trackingTransparencyOptions = std::move(options);
    return *this;
}

// `asked` is a set, so enabling a service twice has no further effect, and the order of the calls
// doesn't influence the order of creation.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::Enable(PlatformService service) {
    build.asked.insert(service);
    return *this;
}
// Replaces the rows of an earlier call, so pass all of them at once. A row that names a service is
// used only if that service is enabled, while a row without one runs for every platform.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithServices(std::vector<ServiceRow> rows) {
    build.more = std::move(rows);
    return *this;
}
// Takes precedence over the other overload: if both were called, the AnalyticsOptions go unused. A
// null pointer makes MakeAnalytics() create the platform's own analytics.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithAnalytics(std::shared_ptr<IAnalytics> analytics) {
    build.analytics = std::move(analytics);
    return Enable(PlatformService::Analytics);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithAnalytics(AnalyticsOptions options) {
    build.analyticsOptions = std::move(options);
    return Enable(PlatformService::Analytics);
}
// The token parameter overwrites any Token already set in the options.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithAdjust(std::string token, AdjustOptions options) {
    options.Token = std::move(token);
    build.adjustOptions = std::move(options);
    return Enable(PlatformService::Adjust);
}
// Host, port and the "stack" handshake parameter overwrite the values in `options`. Other
// handshake parameters that the caller put there are kept.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithMetagameConnection(std::string host, int port,
                                                                         const std::string& stack,
                                                                         MetagameConnectionOptions options) {
    options.host = std::move(host);
    options.port = port;
    options.handshakeParameters["stack"] = stack;
    build.metagameConnectionOptions = std::move(options);
    return Enable(PlatformService::MetagameConnection);
}
// These options are ignored if a store was created, because MakePurchases() checks for it first.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithPurchases(PurchasesOptions options) {
    build.purchasesOptions = std::move(options);
    return Enable(PlatformService::Purchases);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithWallet(WalletOptions options) {
    build.walletOptions = std::move(options);
    return Enable(PlatformService::Wallet);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithStore(Store::StoreOptions options) {
    build.storeOptions = std::move(options);
    return Enable(PlatformService::Store);
}
// Enables nothing by itself. The stored optional gets a value, which MakePopupOffers() and
// ReportMissingLiveOps() test to learn whether this method was called.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithLiveOps(LiveOpsOptions options) {
    build.liveOpsOptions = std::move(options);
    return *this;
}
// Enabling isn't sufficient: MakePopupOffers() also needs analytics, the LiveOps options and a
// PopupsHost, and creates nothing if one of them is absent.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithPopupOffers(PopupOffersOptions options) {
    build.popupOffersOptions = std::move(options);
    return Enable(PlatformService::PopupOffers);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithPlayerJourney(PlayerJourneyOptions options) {
    build.playerJourneyOptions = std::move(options);
    return Enable(PlatformService::PlayerJourney);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithMailbox(MailboxOptions options) {
    build.mailboxOptions = std::move(options);
    return Enable(PlatformService::Mailbox);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithChat(ChatOptions options) {
    build.chatOptions = std::move(options);
    return Enable(PlatformService::Chat);
}
// Enables the same service as WithChat(), but leaves `chatOptions` without a value. The two
// optionals therefore show which of the two methods the game called.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithChatManagement(ChatManagementOptions options) {
    build.chatManagementOptions = std::move(options);
    return Enable(PlatformService::Chat);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithFriends(FriendsOptions options) {
    build.friendsOptions = std::move(options);
    return Enable(PlatformService::Friends);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithClans(ClansOptions options) {
    build.clansOptions = std::move(options);
    return Enable(PlatformService::Clans);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithConfiguration(ConfigurationOptions options) {
    build.configurationOptions = std::move(options);
    return Enable(PlatformService::Configuration);
}
// Sets a flag instead of calling Enable(), so the loop over the enabled services doesn't handle
// it. If no rows were added with WithServices(), MakeOptionalServices() logs a warning.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithRemoteConfig(RemoteConfigOptions options) {
    build.remoteConfigOptions = std::move(options);
    build.shouldUseRemoteConfig = true;
    return *this;
}
// Sets only its own flag. It doesn't turn on the remote config, which needs its own call.
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithABTest(ABTestOptions options) {
    build.abTestOptions = std::move(options);
    build.shouldUseABTest = true;
    return *this;
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithNotificationCenter(
    Notifications::NotificationCenterOptions options) {
    build.notificationCenterOptions = std::move(options);
    return Enable(PlatformService::Notifications);
}
HarrowenPlatformBuilder& HarrowenPlatformBuilder::WithPlaytest(Playtest::PlaytestOptions options) {
    build.playtestOptions = options;
    return Enable(PlatformService::Playtest);
}

}  // namespace Harrowen::Platform
