/*
 * Creates the optional services that the game enabled. Each Make function builds one service from
 * the platform's core and the builder's settings and stores it in the shared OptionalServices,
 * where functions that run later find it. MakeOptionalServices() drives this: it walks through the
 * fixed creation order, looks up the row of each enabled service and calls its function. A result
 * of true adds the service to the list of names reported to analytics. Rows that belong to no
 * service run afterwards, followed by warnings and errors about missing setup.
 */
#include "engine/device/Device.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/api/PlatformService.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "platform/services/metagameconnection/ConnectionLogger.h"
#include "platform/services/playtest/PlaytestManager.h"
#include "platform/services/popups/PopupOffers.h"
#include "platform/services/popups/page/NativeViewController.h"
#include "platform/services/purchases/Purchases.h"
#include "platform/services/remoteactions/RemoteActions.h"
#include "platform/services/singular/PlatformSingular.h"
#include "platform/services/userreport/UserReport.h"

namespace Harrowen::Platform {
namespace {

// Uses the game's own analytics object if there is one, and otherwise creates the platform's. It
// comes first in the creation order because many later functions pass services.Analytics on or
// refuse to work without it.
bool MakeAnalytics(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    services.Analytics = build.analytics;
    if (!services.Analytics) {
        const std::string& host = platform.NetworkClient().Hosts().AnalyticsHost;
        // The message appears only if both ways out are absent: no host is set, and the device
        // doesn't have the class.
        if (host.empty() && !Engine::Device::Current().HasClass("AnalyticsWrapper")) {
            platform.Logger().LogInfo(
                "[Analytics] There is no AnalyticsHost, so events are only passed to the loggers.");
        }
        // If the player has moved to a country that requires consent, the stored status is still NotApplicable.
        const auto consent = [&consent = platform.PlayerConsent()] {
            // Evaluated when the lambda is called, not when it is created, so a later change of
            // the consent is taken into account. It refers to the platform's consent object, which
            // must outlive it.
            return consent.IsConsentRequestRequired() ? DataCollectionConsentStatus::Unknown : consent.ConsentStatus();
        };
        services.Analytics = std::make_shared<Analytics>(build.analyticsOptions, platform.Identification(),
                                                         platform.TrackingTransparency(), platform.Metrics(),
                                                         platform.Logger(), EventPoster::To(host, consent));
    }
    // The core components exist before any optional service, so they receive analytics afterwards.
    // This happens for the game's own object as well as for the platform's.
    platform.DeviceInfo().EnableAnalytics(*services.Analytics);
    platform.PlayerConsent().EnableAnalytics(*services.Analytics);
    platform.ApplicationEvents().EnableAnalytics(*services.Analytics);
    platform.Account().EnableAnalytics(*services.Analytics);
    return true;
}

// Analytics comes earlier in the creation order, so the pointer passed here is already set if
// analytics is enabled. Otherwise it is null.
bool MakeSingular(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    services.Singular = std::make_shared<PlatformSingular>(platform.Identification(), platform.Logger(),
                                                           platform.Facebook(), services.Analytics);
    return true;
}

bool MakeDeepLink(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    // An invalid config leaves the service out. It counts as an error only if a DeepLinkHost is
    // set, since that shows that the game wants deep links; without a host, nothing is logged.
    if (!DeepLinkConfig::Data().IsConfigValid()) {
        if (!platform.NetworkClient().Hosts().DeepLinkHost.empty()) {
            platform.Logger().LogError(
                "[DeepLink] Deeplink Universal Domain is empty, please provide it in the DeepLinkConfig asset.");
        }
        return false;
    }
    services.DeepLink = std::make_shared<DeepLinkService>(
        DeepLinkService::Services{platform.NetworkClient(), platform.Logger(), platform.Identification(),
                                  platform.DeviceInfo(), platform.TrackingTransparency(), platform.PlayerConsent()});
    // Captures a plain reference, which doesn't keep the service alive. The handler must run while
    // `services` still holds it.
    services.PlatformEnds.Add([&links = *services.DeepLink] { links.End(); });
    return true;
}

bool MakeUserReport(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    services.UserReport = std::make_shared<UserReport>(
        platform.NetworkClient(), platform.Logger(),
        UserReport::Reporter{platform.Identification().TenantId(), platform.DeviceInfo().Region().CountryCode});
    return true;
}

/// Returns the account that identifies the player to the metagame server, after logging it in if necessary. Empty if
/// the login failed.
Engine::Task<std::optional<MetagameAccount>> AccountForMetagame(PlatformAccountManager& accounts) {
    // The coroutine keeps a reference to the account manager while it waits for the login, so the
    // manager must outlive the wait.
    const std::optional<PlayerAccount> account = co_await accounts.LoggedInAccount();
    if (!account) co_return std::nullopt;
    co_return MetagameAccount{account->TenantId, account->Id, account->SecurityToken};
}

// Gives the connection a set of values and callbacks instead of the platform itself. A dependency
// that the connection gains later has to be added to MetagameConnectionServices and filled in
// here.
bool MakeMetagameConnection(HarrowenPlatform& platform, const HarrowenPlatformBuild& build,
                            OptionalServices& services) {
    const PlatformIdentification& who = platform.Identification();
    const PlatformDeviceInfo& device = platform.DeviceInfo();
    MetagameConnectionServices needs;
    // Filled once, while the platform is being built. The account is different: it is requested
    // through the callback below, each time that is called.
    needs.device = {who.DeviceId(),
                    who.BundleId(),
                    device.Model(),
                    device.System().Version,
                    device.Region().CountryCode,
                    device.Region().LanguageCode,
                    platform.TrackingTransparency().AdvertisementId()};
    needs.authenticate = [&accounts = platform.Account()] { return AccountForMetagame(accounts); };
    needs.observeRequest = [durations = platform.Metrics().CreateHistogram(
                                MetagameConnection::RequestDurationMetric, "Metagame request duration in milliseconds",
                                "ms")](const std::string& route, bool isSuccess, double milliseconds) {
        // Requests shorter than a millisecond are left out of the histogram: 0.4 ms is dropped, 1
        // ms is recorded. The metric therefore can't be used to count requests.
        if (milliseconds < 1) return;
        durations->Observe(milliseconds, {{"route", route}, {"success", isSuccess ? "true" : "false"}});
    };
    needs.countDisconnection = [count = platform.Metrics().CreateCounter(MetagameConnection::DisconnectionsMetric,
                                                                         "Number of metagame disconnections")] {
        count->Add(1);
    };
    // The logger is created once, together with the lambda, and each call returns the same shared
    // instance.
    needs.logger = [logger = std::make_shared<ConnectionLogger>(platform.Logger())] { return logger; };
    services.MetagameConnection =
        std::make_shared<MetagameConnection>(build.metagameConnectionOptions, std::move(needs));
    return true;
}

// Takes the options by value because the coroutine can still be waiting after the caller has
// returned and the builder is gone. `purchases` is a reference, so that object has to live until
// the initialization ends.
Engine::Task<> InitializePurchases(Purchases& purchases, PurchasesOptions options) {
    const std::optional<PurchaseError> error = co_await purchases.Initialize(std::move(options));
    // An empty optional means success.
    if (error) {
        Engine::Log(Engine::LogLevel::Error, "Purchases initialization failed. Error=" + error->ToString());
    } else {
        Engine::Log(Engine::LogLevel::Info, "Purchases initialization succeeded.");
    }
}

// Store comes before Purchases in the creation order, so it is already known here whether a store
// exists. If it does, the separate purchases are skipped with a warning. Without a store, they are
// created only if there is analytics to pass to them.
bool MakePurchases(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (services.Store) {
        Engine::Log(Engine::LogLevel::Warning, "PurchasesOptions will be ignored because StoreOptions are set.");
    } else if (services.Analytics) {
        PlatformIdentification& who = platform.Identification();
        services.Purchases = std::make_shared<Purchases>(PurchasesIdentity::Of(who), platform.Logger(),
                                                         platform.NetworkClient(), services.Analytics);
        // Subscribes before the initialization starts, so a player who changes in the meantime is
        // passed on too. The handler ignores the event's argument and reads the identity again
        // from `who`.
        services.Logins += who.PlayerUpdated.Subscribe(
            [&purchases = *services.Purchases, &who](const auto&) { purchases.SetPlayer(PurchasesIdentity::Of(who)); });
        services.PlatformEnds.Add([&purchases = *services.Purchases] { purchases.End(); });
        // The task isn't awaited, so the build doesn't depend on the outcome, which only shows up
        // in the log.
        InitializePurchases(*services.Purchases, build.purchasesOptions);
    }
    return false;
}

bool MakePopupOffers(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    const PlatformNetworking& network = platform.NetworkClient();
    // Missing LiveOps options are reported later by ReportMissingLiveOps(). Missing analytics or
    // an empty PopupsHost leave the service out without a message from here.
    if (!services.Analytics || !build.liveOpsOptions || network.Hosts().PopupsHost.empty()) return false;
    const PlatformLogger& logger = platform.Logger();
    const PopupOffersOptions& options = build.popupOffersOptions;
    // Purchases comes earlier in the creation order, so services.Purchases has its final value by
    // now. It is null if none was created.
    services.PopupOffers = std::make_shared<PopupOffers>(
        PopupOffers::Services{platform.Identification(), platform.DeviceInfo(), network, logger, platform.Threading(),
                              services.Analytics, std::make_unique<Popups::NativeViewController>(logger, options),
                              services.Purchases},
        *build.liveOpsOptions, options);
    PopupOffers& popups = *services.PopupOffers;
    // Needs the analytics handler and the tool of the popups, so it can only be created after
    // them. FinishInitialization() follows once both objects exist.
    services.RemoteActions = std::make_shared<RemoteActions::RemoteActions>(RemoteActions::RemoteActions::Services{
        platform.Identification(), network, logger, platform.Threading(), popups.AnalyticsHandler(), popups.Tool()});
    popups.FinishInitialization();
    return true;
}

bool MakePlaytest(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) {
        platform.Logger().LogWarning("Cannot build a Playtest instance without an Analytics instance");
        return false;
    }
    // The recordings go to the world's data folder, not to StoragePath(), so
    // WithCustomStoragePath() doesn't move them.
    services.Playtest = std::make_shared<Playtest::PlaytestManager>(
        Playtest::PlaytestManager::Services{
            services.Analytics, platform.DeviceInfo(), platform.Identification(), platform.TrackingTransparency(),
            platform.Logger(), platform.NetworkClient(), platform.ApplicationEvents(), platform.PlayerConsent()},
        build.playtestOptions, Engine::World::Current().Options().data / "playtest-recordings");
    services.PlatformEnds.Add([&playtest = *services.Playtest] { playtest.End(); });
    return true;
}

// The order of these rows has no effect, because creation follows `Order`. Services that are
// listed there but have no row here, such as Store or Chat, need a row from WithServices().
constexpr ServiceRow Rows[] = {
    {PlatformService::Analytics, MakeAnalytics},
    {PlatformService::DeepLink, MakeDeepLink},
    {PlatformService::MetagameConnection, MakeMetagameConnection},
    {PlatformService::Playtest, MakePlaytest},
    {PlatformService::PopupOffers, MakePopupOffers},
    {PlatformService::Purchases, MakePurchases},
    {PlatformService::Singular, MakeSingular},
    {PlatformService::UserReport, MakeUserReport},
};

/// Order in which the services are created. A service may use those before it.
constexpr PlatformService Order[] = {
    PlatformService::Analytics,
    PlatformService::Singular,
    PlatformService::Leaderboards,
    PlatformService::Notifications,
    PlatformService::Adjust,
    PlatformService::DeepLink,
    PlatformService::Mailbox,
    PlatformService::Playtest,
    PlatformService::Friends,
    PlatformService::UserReport,
    PlatformService::Chat,
    PlatformService::Configuration,
    PlatformService::MetagameConnection,
    PlatformService::Wallet,
    PlatformService::Store,
    PlatformService::Purchases,
    PlatformService::PopupOffers,
    PlatformService::Clans,
    PlatformService::Audience,
    PlatformService::PlayerJourney,
    PlatformService::CrossPromo,
};

// Inserted into warnings to tell the game's developer which builder call is missing.
constexpr const char* NeedsMoreServices = "WithServices(MoreServices())";

/// Logs an error for each enabled service that can't start because the game didn't call WithLiveOps().
void ReportMissingLiveOps(const HarrowenPlatform& platform, const HarrowenPlatformBuild& build) {
    // Any LiveOps options are enough to silence these errors; their content isn't examined. The
    // checks below are independent, so a game that enabled all three services gets three errors.
    if (build.liveOpsOptions) return;
    const std::string way =
        " due to missing LiveOps config. Please provide it via the HarrowenPlatformBuilder.WithLiveOps() method";
    if (build.asked.contains(PlatformService::PopupOffers)) {
        platform.Logger().LogError("PopupOffers will not be initialized" + way);
    }
    if (build.asked.contains(PlatformService::Audience)) {
        platform.Logger().LogError("Audience module not initialized" + way);
    }
    if (build.asked.contains(PlatformService::PlayerJourney)) {
        platform.Logger().LogError("Player Journey service was not initialized" + way + ".");
    }
}

}  // namespace

// Defined outside the unnamed namespace, so other source files can call it as well. For the remote
// config, the text reads "RemoteConfig was asked for, but isn't available. It needs
// WithServices(MoreServices())".
void ReportUnavailable(const HarrowenPlatform& platform, std::string_view service, std::string_view missing) {
    platform.Logger().LogWarning(std::string(service) + " was asked for, but isn't available. It needs " +
                                 std::string(missing));
}

std::string HarrowenPlatformBuilder::MakeOptionalServices(HarrowenPlatform& platform) const {
    // The list starts with the core services, so the returned names aren't limited to what the
    // game enabled.
    std::vector<PlatformService> enabled = PlatformServices::GetCoreServices();
    std::vector<ServiceRow> rows(std::begin(Rows), std::end(Rows));
    // Added rows come after the built-in ones, and the search below takes the first match. An
    // added row therefore can't replace a built-in one for the same service.
    rows.insert(rows.end(), build.more.begin(), build.more.end());
    for (PlatformService service : Order) {
        // Walks through `Order` rather than `asked`, because a set of enum values is sorted by
        // their numbers and not by dependency. A new service that is missing from `Order` would be
        // neither created nor reported.
        if (!build.asked.contains(service)) continue;
        const auto row = std::ranges::find(rows, service, &ServiceRow::service);
        if (row == rows.end()) {
            ReportUnavailable(platform, PlatformServices::ToCanonicalString(service), NeedsMoreServices);
        } else if (row->make(platform, build, platform.services)) {
            enabled.push_back(service);
            // A store includes purchases, so both names are listed. If the game enabled Purchases
            // too, MakePurchases() returns false when it finds the store, which keeps the name
            // from appearing twice.
            if (service == PlatformService::Store) enabled.push_back(PlatformService::Purchases);
        }
    }
    // Rows without a service run last, so they can use everything created above. They run whatever
    // the game enabled and their result is ignored, so such a function must check in `build`
    // whether it is wanted.
    for (const ServiceRow& row : rows) {
        if (!row.service) row.make(platform, build, platform.services);
    }
    // The remote config is requested through a flag and isn't part of `Order`, so the loop above
    // can't report it.
    if (build.shouldUseRemoteConfig && build.more.empty()) {
        ReportUnavailable(platform, "RemoteConfig", NeedsMoreServices);
    }
    ReportMissingLiveOps(platform, build);
    std::string names;
    for (PlatformService service : enabled) {
        // The separator is added only if a name is already there, so names A, B and C become
        // "A;B;C" without a semicolon at either end.
        names += (names.empty() ? "" : ";") + PlatformServices::ToCanonicalString(service);
    }
    return names;
}

}  // namespace Harrowen::Platform
