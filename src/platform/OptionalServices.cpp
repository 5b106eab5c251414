#include "platform/HarrowenPlatformBuilder.h"
#include "platform/api/PlatformService.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "platform/services/purchases/Purchases.h"
#include "platform/services/singular/PlatformSingular.h"
#include "platform/services/userreport/UserReport.h"
#include "platform/services/wallet/Wallet.h"

namespace Harrowen::Platform {
namespace {

/// One service that games switch on. A new one needs its place in OptionalServices and its function in the table below.
struct ServiceRow {
    PlatformService service;
    /// Makes it if what it needs is there, and tells whether it did. Null: there is no such service yet.
    bool (*make)(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services);
    /// Whether the build's analytics list it.
    bool isListed = true;
};

bool MakeAnalytics(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    services.Analytics = build.analytics;
    if (!services.Analytics) {
        services.Analytics =
            std::make_shared<Analytics>(build.analyticsOptions, platform.Identification(),
                                        platform.TrackingTransparency(), platform.Metrics(), platform.Logger());
    }
    platform.DeviceInfo().EnableAnalytics(*services.Analytics);
    platform.PlayerConsent().EnableAnalytics(*services.Analytics);
    platform.ApplicationEvents().EnableAnalytics(*services.Analytics);
    platform.Account().EnableAnalytics(*services.Analytics);
    return true;
}

bool MakeAdjust(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    if (!services.Analytics) return false;
    services.Adjust = std::make_shared<Adjust>(platform.Logger());
    return true;
}

bool MakeSingular(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    services.Singular = std::make_shared<PlatformSingular>(platform.Identification(), platform.Logger(),
                                                           platform.Facebook(), services.Analytics);
    return true;
}

bool MakeDeepLink(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    if (!DeepLinkConfig::Data().IsConfigValid()) return false;
    services.DeepLink = std::make_shared<DeepLinkService>(
        DeepLinkService::Services{platform.NetworkClient(), platform.Logger(), platform.Identification(),
                                  platform.DeviceInfo(), platform.TrackingTransparency()});
    return true;
}

bool MakeUserReport(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    const PlatformIdentification& who = platform.Identification();
    services.UserReport =
        std::make_shared<UserReport>(platform.NetworkClient(), platform.Logger(),
                                     UserReport::Reporter{who.TenantId(), [&who] { return who.Player().AccountId(); },
                                                          platform.DeviceInfo().Region().CountryCode});
    return true;
}

/// The account that the server is to know the player by, logged in if need be.
Engine::Task<std::optional<MetagameAccount>> AccountForMetagame(PlatformAccountManager& accounts) {
    Engine::TaskSource<> decided;
    Engine::Subscriptions answers;
    answers += accounts.OnAuthenticated().Subscribe([decided] { decided.Complete(); });
    answers += accounts.OnFailedToAuthenticate().Subscribe([decided](const auto&) { decided.Complete(); });
    if (accounts.Status() == AuthenticationStatus::Unauthenticated) accounts.CreateOrAuthenticate();
    if (accounts.Status() == AuthenticationStatus::Authenticating) co_await decided.GetTask();
    const auto& account = accounts.Account();
    if (!account) co_return std::nullopt;
    co_return MetagameAccount{account->TenantId, account->Id, account->SecurityToken};
}

bool MakeMetagameConnection(HarrowenPlatform& platform, const HarrowenPlatformBuild& build,
                            OptionalServices& services) {
    const PlatformIdentification& who = platform.Identification();
    const PlatformDeviceInfo& device = platform.DeviceInfo();
    MetagameConnectionServices needs;
    needs.device = {who.DeviceId(),
                    who.BundleId(),
                    device.Model(),
                    device.System().Version,
                    device.Region().CountryCode,
                    device.Region().LanguageCode,
                    platform.TrackingTransparency().AdvertisementId()};
    needs.authenticate = [&accounts = platform.Account()] { return AccountForMetagame(accounts); };
    needs.observeRequest =
        [durations = platform.Metrics().CreateHistogram(MetagameConnection::RequestDurationMetric, "", "ms")](
            const std::string& route, bool isSuccess, double milliseconds) {
            durations->Observe(milliseconds, {{"route", route}, {"success", isSuccess ? "True" : "False"}});
        };
    needs.countDisconnection = [count = platform.Metrics().CreateCounter(MetagameConnection::DisconnectionsMetric)] {
        count->Add(1);
    };
    services.MetagameConnection =
        std::make_shared<MetagameConnection>(build.metagameConnectionOptions, std::move(needs));
    return true;
}

/// Keeps the service until the device has answered.
Engine::Task<> InitializePurchases(std::shared_ptr<Purchases> purchases, PurchasesOptions options) {
    auto started = purchases->Initialize(std::move(options));
    const std::optional<PurchaseError> error = co_await started;
    if (error) {
        Engine::Log(Engine::LogLevel::Error, "Purchases initialization failed. Error=" + error->ToString());
    } else {
        Engine::Log(Engine::LogLevel::Info, "Purchases initialization succeeded.");
    }
}

bool MakePurchases(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) return false;
    const PlatformIdentification& who = platform.Identification();
    services.Purchases = std::make_shared<Purchases>(
        PurchasesIdentity{who.Player().AccountId(), who.DeviceId(), who.BundleId(), who.TenantId()});
    InitializePurchases(services.Purchases, build.purchasesOptions);
    return true;
}

/// It belongs to an account, so it starts with the login. A start that failed is tried again with the next one.
bool MakeWallet(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) {
        Engine::Log(Engine::LogLevel::Warning, "WalletOptions was set but not all dependencies are initialized.");
        return false;
    }
    services.Wallet = std::make_shared<Wallet>(platform.NetworkClient(), services.Analytics, platform.Logger());
    const auto start = [&wallet = *services.Wallet, options = build.walletOptions] {
        if (wallet.IsInitialized()) {
            wallet.GetWalletBalance(false);  // the player may be another one now
        } else {
            wallet.Initialize(options);
        }
    };
    const auto fail = [&wallet = *services.Wallet, options = build.walletOptions](const PlatformAccountError& error) {
        if (wallet.IsInitialized() || !options.Initialized) return;
        options.Initialized(&wallet, WalletError{WalletErrorType::NotInitialized, error.Message});
    };
    services.Logins += platform.Account().OnAuthenticated().Subscribe(start);
    services.Logins += platform.Account().OnFailedToAuthenticate().Subscribe(fail);
    if (platform.Account().Status() == AuthenticationStatus::Authenticated) start();
    return true;
}

/// In this order: later ones may need earlier ones.
constexpr ServiceRow Rows[] = {
    {PlatformService::Analytics, MakeAnalytics},
    {PlatformService::Singular, MakeSingular},
    {PlatformService::Leaderboards, nullptr},
    {PlatformService::Notifications, nullptr},
    {PlatformService::Adjust, MakeAdjust},
    {PlatformService::DeepLink, MakeDeepLink},
    {PlatformService::Mailbox, nullptr},
    {PlatformService::Playtest, nullptr},
    {PlatformService::Friends, nullptr},
    {PlatformService::UserReport, MakeUserReport},
    {PlatformService::Chat, nullptr},
    {PlatformService::Configuration, nullptr},
    {PlatformService::MetagameConnection, MakeMetagameConnection},
    {PlatformService::Wallet, MakeWallet},
    {PlatformService::Store, nullptr},
    {PlatformService::Purchases, MakePurchases, false},
    {PlatformService::PopupOffers, nullptr},
    {PlatformService::Clans, nullptr},
    {PlatformService::Audience, nullptr},
    {PlatformService::PlayerJourney, nullptr},
    {PlatformService::CrossPromo, nullptr},
};

void ReportUnavailable(const HarrowenPlatform& platform, const std::string& service) {
    platform.Logger().LogInfo(service + " was asked for, but isn't available");
}

/// The game forgot what these can't do without.
void ReportMissingLiveOps(const HarrowenPlatform& platform, const HarrowenPlatformBuild& build) {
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

std::string HarrowenPlatformBuilder::MakeOptionalServices(HarrowenPlatform& platform) const {
    std::vector<PlatformService> enabled = PlatformServices::GetCoreServices();
    for (const ServiceRow& row : Rows) {
        if (!build.asked.contains(row.service)) continue;
        if (!row.make) {
            ReportUnavailable(platform, PlatformServices::ToCanonicalString(row.service));
        } else if (row.make(platform, build, platform.services) && row.isListed) {
            enabled.push_back(row.service);
        }
    }
    if (build.shouldUseRemoteConfig) ReportUnavailable(platform, "RemoteConfig");
    if (build.shouldUseABTest) ReportUnavailable(platform, "ABTest");
    ReportMissingLiveOps(platform, build);
    std::string names;
    for (PlatformService service : enabled) {
        names += (names.empty() ? "" : ";") + PlatformServices::ToCanonicalString(service);
    }
    return names;
}

}  // namespace Harrowen::Platform
