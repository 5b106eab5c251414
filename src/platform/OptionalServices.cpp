#include "engine/base/Crypto.h"
#include "engine/device/MachineInfo.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/api/PlatformService.h"
#include "platform/core/account/WhenAuthenticated.h"
#include "platform/core/utilities/FileNames.h"
#include "platform/more/abtest/ABTest.h"
#include "platform/more/audience/Audiences.h"
#include "platform/more/chat/ChatClient.h"
#include "platform/more/chat/ChatManagementClient.h"
#include "platform/more/clans/ClansCenter.h"
#include "platform/more/configuration/BuildConfigurationProvider.h"
#include "platform/more/configuration/ConfigurationManager.h"
#include "platform/more/configuration/RemoteConfigurationProvider.h"
#include "platform/more/crosspromo/CrossPromoAdapters.h"
#include "platform/more/crosspromo/CrossPromoService.h"
#include "platform/more/friends/FriendsService.h"
#include "platform/more/leaderboards/LeaderboardsService.h"
#include "platform/more/mailbox/MailboxService.h"
#include "platform/more/notifications/NotificationCenter.h"
#include "platform/more/playerjourney/PlayerJourneyManager.h"
#include "platform/more/playerjourney/PlayerJourneyMetagameConnectionAdapter.h"
#include "platform/more/remoteconfig/RemoteConfig.h"
#include "platform/more/store/StoreService.h"
#include "platform/more/wallet/Wallet.h"
#include "platform/services/deeplink/DeepLinkService.h"
#include "platform/services/playtest/PlaytestManager.h"
#include "platform/services/popups/PopupOffers.h"
#include "platform/services/popups/page/NativeViewController.h"
#include "platform/services/purchases/Purchases.h"
#include "platform/services/remoteactions/RemoteActions.h"
#include "platform/services/singular/PlatformSingular.h"
#include "platform/services/userreport/UserReport.h"

namespace Harrowen::Platform {
namespace {

/// One service that games switch on. A new one needs its place in OptionalServices and its function in the table below.
struct ServiceRow {
    PlatformService service;
    /// Makes it if what it needs is there, and tells whether the build's analytics list it.
    bool (*make)(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services);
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

bool MakeNotificationCenter(HarrowenPlatform& platform, const HarrowenPlatformBuild& build,
                            OptionalServices& services) {
    if (!services.Analytics) return false;
    services.NotificationCenter = std::make_shared<Notifications::NotificationCenter>(
        Notifications::NotificationCenter::Services{platform.NetworkClient(), platform.Logger(),
                                                    platform.Identification(), platform.DeviceInfo(),
                                                    platform.TrackingTransparency(), platform.Account()},
        services.Analytics, build.notificationCenterOptions);
    return true;
}

/// Of what is kept for him. A service could give an account an id that leads elsewhere.
std::string FolderOfPlayer(const PlatformIdentification& who) {
    const std::string& account = who.Player().AccountId();
    return IsPlainName(account) ? account : Engine::Hex(Engine::Sha256(account));
}

bool MakeConfiguration(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    using namespace Configuration;
    const PlatformIdentification& who = platform.Identification();
    const PlatformLogger& logger = platform.Logger();
    const Engine::WorldOptions& world = Engine::World::Current().Options();
    const std::string_view environment = ToLowercaseString(who.Environment());
    const auto cache = [&who, folder = world.data / "configuration-data" / environment] {
        return ScopeFiles(folder / FolderOfPlayer(who));
    };

    ConfigurationManager::Providers providers;
    providers.push_back(std::make_unique<RemoteConfigurationProvider>(
        RemoteConfigurationProvider::Services{platform.NetworkClient(), who, platform.DeviceInfo(), logger,
                                              services.Singular},
        Engine::MachineInfo::HasNetwork));
    providers.push_back(std::make_unique<DiskCacheProvider>(logger, cache, who.GameVersion()));
    const auto& settings = ConfigurationManagerSettings::Data();
    if (settings.EnableLocalFallbackConfigs) {
        providers.push_back(std::make_unique<BuildConfigurationProvider>(
            logger, world.content / settings.GetConfigsFolderPathFromResources(environment)));
    }
    services.Configuration = std::make_shared<ConfigurationManager>(
        build.configurationOptions, std::move(providers),
        std::make_unique<DiskCacheWriter>(logger, cache, who.GameVersion()), logger, platform.Metrics());
    return true;
}

void MakeRemoteConfig(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!build.shouldUseRemoteConfig || !services.Analytics) return;
    const PlatformServiceHosts& hosts = platform.NetworkClient().Hosts();
    const PlatformEnvironment environment = platform.Identification().Environment();
    services.RemoteConfig = std::make_shared<RemoteConfig>(
        RemoteConfigApiCredentials::DefaultCredentials(hosts.RemoteConfigHost, environment),
        RemoteConfig::Services{platform.DeviceInfo(), platform.Identification(), platform.TrackingTransparency()});
    if (!build.shouldUseABTest) return;
    services.ABTest = std::make_shared<ABTest>(build.abTestOptions, *services.RemoteConfig, hosts.ExperimentsHost);
}

bool MakeAudiences(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!build.liveOpsOptions) return false;
    const PlatformIdentification& who = platform.Identification();
    services.Audiences = std::make_shared<Audiences>(
        platform.NetworkClient(),
        Audiences::Caller{who.TenantId(), who.Player().AccountId(), build.liveOpsOptions->ApiToken});
    return true;
}

bool MakeMailbox(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    services.Mailbox =
        std::make_shared<MailboxService>(platform.NetworkClient(), platform.Logger(), platform.Identification(),
                                         platform.DeviceInfo(), build.mailboxOptions);
    return true;
}

bool MakeChat(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (build.chatOptions) {
        services.Chat = ChatClient::Make(*build.chatOptions, {platform.NetworkClient(), platform.Identification(),
                                                              platform.Logger(), platform.Metrics()});
        if (build.chatOptions->Initialized) build.chatOptions->Initialized(*services.Chat);
    }
    if (build.chatManagementOptions) {
        const ChatManagementOptions& options = *build.chatManagementOptions;
        services.ChatManagement = std::make_shared<ChatManagementClient>(options, platform.NetworkClient(),
                                                                         platform.Identification(), platform.Logger());
        if (options.Initialized) options.Initialized(*services.ChatManagement);
    }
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

PurchasesIdentity PurchasesIdentityOf(const PlatformIdentification& who) {
    return {who.Player().AccountId(), who.DeviceId(), who.BundleId(), who.TenantId()};
}

bool MakePurchases(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (services.Store) {
        Engine::Log(Engine::LogLevel::Warning, "PurchasesOptions will be ignored because StoreOptions are set.");
    } else if (services.Analytics) {
        PlatformIdentification& who = platform.Identification();
        services.Purchases = std::make_shared<Purchases>(PurchasesIdentityOf(who));
        services.Logins += who.PlayerUpdated.Subscribe(
            [&purchases = *services.Purchases, &who](const auto&) { purchases.SetPlayer(PurchasesIdentityOf(who)); });
        InitializePurchases(services.Purchases, build.purchasesOptions);
    }
    return false;
}

bool MakePopupOffers(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    const PlatformNetworking& network = platform.NetworkClient();
    if (!services.Analytics || !build.liveOpsOptions || network.Hosts().PopupsHost.empty()) return false;
    const PlatformLogger& logger = platform.Logger();
    const PopupOffersOptions& options = build.popupOffersOptions;
    services.PopupOffers = std::make_shared<PopupOffers>(
        PopupOffers::Services{platform.Identification(), platform.DeviceInfo(), network, logger, platform.Threading(),
                              services.Analytics, std::make_unique<Popups::NativeViewController>(logger, options),
                              services.Purchases},
        *build.liveOpsOptions, options);
    PopupOffers& popups = *services.PopupOffers;
    services.RemoteActions = std::make_shared<RemoteActions::RemoteActions>(RemoteActions::RemoteActions::Services{
        platform.Identification(), network, logger, platform.Threading(), popups.AnalyticsHandler(), popups.Tool()});
    return true;
}

bool MakeLeaderboards(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    const FilePersistency cache((build.StoragePath() / "platform_leaderboard_cache.json").string());
    services.Leaderboards = std::make_shared<LeaderboardsService>(platform.NetworkClient(), platform.Account(), cache,
                                                                  platform.Metrics(), platform.Logger());
    return true;
}

bool MakeFriends(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.DeepLink) return false;
    services.Friends =
        std::make_shared<FriendsService>(services.Analytics, platform.NetworkClient(), platform.Account(),
                                         *services.DeepLink, platform.Logger(), build.friendsOptions);
    return true;
}

bool MakeClans(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    services.Clans = std::make_shared<ClansCenter>(services.Analytics, platform.NetworkClient(), platform.Account(),
                                                   platform.Identification(), platform.Logger(), build.clansOptions);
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

Store::StoreOptions StoreOptionsWithWallet(Store::StoreOptions options, const Wallet& wallet,
                                           const PlatformLogger& logger) {
    const auto warn = [&logger](const std::string& what) {
        logger.LogWarning("Wallet has been enabled, but your game provided a " + what + " through StoreOptions.The " +
                          what + " provided through store options will be used instead of the " + what +
                          " from Wallet.");
    };
    if (options.Charger) {
        warn("charger");
    } else {
        options.Charger = wallet.Charger();
    }
    if (options.CurrencyConverter) {
        warn("currency converter");
    } else {
        options.CurrencyConverter = wallet.Converter();
    }
    return options;
}

/// It sells to an account, so it starts with the login. A start that failed is tried again with the next one.
bool MakeStore(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) {
        Engine::Log(Engine::LogLevel::Warning, "StoreOptions was set but not all dependencies are initialized.");
        return false;
    }
    const PlatformLogger& logger = platform.Logger();
    const PlatformIdentification& who = platform.Identification();
    services.Purchases = std::make_shared<Purchases>(PurchasesIdentityOf(who));
    const auto store = std::make_shared<Store::StoreService>(Store::StoreParts{
        .Handler = Store::StoreHandler(platform.NetworkClient()),
        .Analytics = Store::StoreAnalytics(services.Analytics),
        .Logger = logger.Extend("[Store]"),
        .Purchases = services.Purchases,
        .TenantId = who.TenantId(),
        .IsAndroid = platform.DeviceInfo().System().Platform == PlatformType::Android,
        .Options =
            services.Wallet ? StoreOptionsWithWallet(build.storeOptions, *services.Wallet, logger) : build.storeOptions,
        .Cache = {}});
    services.Store = store;
    const auto start = [&store = *store, &purchases = *services.Purchases, &who] {
        purchases.SetPlayer(PurchasesIdentityOf(who));
        if (store.IsInitialized()) {
            store.RequestStoreContent();  // the player may be another one now
        } else {
            store.Initialize();
        }
    };
    services.Logins += platform.Account().OnAuthenticated().Subscribe(start);
    if (platform.Account().Status() == AuthenticationStatus::Authenticated) start();
    return true;
}

bool MakePlaytest(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) {
        platform.Logger().LogWarning("Cannot build a Playtest instance without an Analytics instance");
        return false;
    }
    services.Playtest = std::make_shared<Playtest::PlaytestManager>(
        Playtest::PlaytestManager::Services{services.Analytics, platform.DeviceInfo(), platform.Identification(),
                                            platform.TrackingTransparency(), platform.Logger(),
                                            platform.NetworkClient(), platform.ApplicationEvents()},
        build.playtestOptions, Engine::World::Current().Options().data / "playtest-recordings");
    return true;
}

bool MakePlayerJourney(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!build.liveOpsOptions || platform.NetworkClient().Hosts().PlayerJourneyHost.empty()) return false;
    auto metagame = build.playerJourneyOptions.PlayerJourneyMetagameAdapter;
    if (!metagame && services.MetagameConnection) {
        metagame = std::make_shared<Journeys::PlayerJourneyMetagameConnectionAdapter>(services.MetagameConnection);
    }
    const char* missing = !services.Analytics     ? "Analytics is null"
                          : !services.PopupOffers ? "Popup Tool is null"
                          : !metagame             ? "Metagame Client is null"
                                                  : nullptr;
    if (missing) {
        platform.Logger().LogError(std::string("[PlayerJourney] Initialization Failed: ") + missing);
        if (!services.Analytics) return false;
        services.Analytics->SendEvent("player-journey:sdk-initialization-error", {{"error_message", missing}}, false);
        return false;
    }
    const PlatformIdentification& who = platform.Identification();
    services.PlayerJourney = std::make_shared<Journeys::PlayerJourneyManager>(
        Journeys::PlayerJourneyManager::Services{
            {platform.NetworkClient(), platform.Logger(), services.Analytics, WhenAuthenticated(platform.Account()),
             who, platform.DeviceInfo(), platform.TrackingTransparency()},
            *services.PopupOffers,
            platform.ApplicationEvents(),
            std::move(metagame)},
        *build.liveOpsOptions, build.playerJourneyOptions,
        build.StoragePath() / "player-journey" / FolderOfPlayer(who));
    return true;
}

void ReportUnavailable(const HarrowenPlatform& platform, const std::string& service) {
    platform.Logger().LogWarning(service + " was asked for, but isn't available");
}

bool MakeCrossPromo(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics || platform.NetworkClient().Hosts().DeepLinkHost.empty()) {
        ReportUnavailable(platform, PlatformServices::ToCanonicalString(PlatformService::CrossPromo));
        return false;
    }
    const PlatformLogger& logger = platform.Logger();
    Journeys::PlayerJourneyManager* journeys = services.PlayerJourney.get();
    PopupOffers* popups = services.PopupOffers.get();
    services.CrossPromo = std::make_shared<CrossPromoService>(
        CrossPromoService::Services{CrossPromoCacheManager(build.StoragePath(), logger), services.Analytics,
                                    WhenAuthenticated(platform.Account()), platform.NetworkClient(), logger,
                                    platform.Identification(), platform.DeviceInfo(), platform.TrackingTransparency(),
                                    platform.ApplicationEvents(), services.DeepLink.get()},
        std::make_unique<CrossPromoEventAdapter>(journeys, popups, logger),
        std::make_shared<CrossPromoActionDelegateAdapter>(popups, journeys, logger));
    return true;
}

/// In this order: later ones may need earlier ones.
constexpr ServiceRow Rows[] = {
    {PlatformService::Analytics, MakeAnalytics},
    {PlatformService::Singular, MakeSingular},
    {PlatformService::Leaderboards, MakeLeaderboards},
    {PlatformService::Notifications, MakeNotificationCenter},
    {PlatformService::Adjust, MakeAdjust},
    {PlatformService::DeepLink, MakeDeepLink},
    {PlatformService::Mailbox, MakeMailbox},
    {PlatformService::Playtest, MakePlaytest},
    {PlatformService::Friends, MakeFriends},
    {PlatformService::UserReport, MakeUserReport},
    {PlatformService::Chat, MakeChat},
    {PlatformService::Configuration, MakeConfiguration},
    {PlatformService::MetagameConnection, MakeMetagameConnection},
    {PlatformService::Wallet, MakeWallet},
    {PlatformService::Store, MakeStore},
    {PlatformService::Purchases, MakePurchases},
    {PlatformService::PopupOffers, MakePopupOffers},
    {PlatformService::Clans, MakeClans},
    {PlatformService::Audience, MakeAudiences},
    {PlatformService::PlayerJourney, MakePlayerJourney},
    {PlatformService::CrossPromo, MakeCrossPromo},
};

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
        if (!row.make(platform, build, platform.services)) continue;
        enabled.push_back(row.service);
        if (row.service == PlatformService::Store) enabled.push_back(PlatformService::Purchases);
    }
    MakeRemoteConfig(platform, build, platform.services);
    ReportMissingLiveOps(platform, build);
    std::string names;
    for (PlatformService service : enabled) {
        names += (names.empty() ? "" : ";") + PlatformServices::ToCanonicalString(service);
    }
    return names;
}

}  // namespace Harrowen::Platform
