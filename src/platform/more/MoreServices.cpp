/*
 * Creates optional services from the platform, the options of the build and the services that
 * exist already. The functions share one signature, so that the table at the end can pair them
 * with the service they make. Each stores its result in `services`, where others look for it: the
 * store takes its charger from the wallet, and cross promotion uses the player journey. Hence a
 * service must be made after those it reads. Callbacks registered here hold plain references, so
 * `services` has to keep the objects alive until those callbacks are gone.
 */
#include "platform/more/MoreServices.h"

#include "engine/base/Crypto.h"
#include "engine/device/MachineInfo.h"
#include "platform/HarrowenPlatformBuilder.h"
#include "platform/core/account/WhenAuthenticated.h"
#include "platform/core/utilities/FileNames.h"
#include "platform/more/abtest/ABTest.h"
#include "platform/more/adjust/Adjust.h"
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
#include "platform/services/popups/PopupOffers.h"
#include "platform/services/purchases/Purchases.h"
#include "platform/services/singular/PlatformSingular.h"

namespace Harrowen::Platform {
namespace {

/// Returns whether the game has analytics. If not, logs that the service can't start without them.
bool HasAnalytics(const HarrowenPlatform& platform, const OptionalServices& services, std::string_view service) {
    // Only the log depends on this test; the caller gets the result below and has to stop by
    // itself.
    if (!services.Analytics) ReportUnavailable(platform, service, "WithAnalytics()");
    return services.Analytics != nullptr;
}

// Adjust receives just the logger. The analytics are a condition for creating it and aren't handed
// over.
bool MakeAdjust(HarrowenPlatform& platform, const HarrowenPlatformBuild&, OptionalServices& services) {
    if (!HasAnalytics(platform, services, "Adjust")) return false;
    services.Adjust = std::make_shared<Adjust>(platform.Logger());
    return true;
}

bool MakeNotificationCenter(HarrowenPlatform& platform, const HarrowenPlatformBuild& build,
                            OptionalServices& services) {
    if (!HasAnalytics(platform, services, "Notifications")) return false;
    services.NotificationCenter = std::make_shared<Notifications::NotificationCenter>(
        Notifications::NotificationCenter::Services{platform.NetworkClient(), platform.Logger(),
                                                    platform.Identification(), platform.DeviceInfo(),
                                                    platform.TrackingTransparency(), platform.Account()},
        services.Analytics, build.notificationCenterOptions);
    // The lambda refers to the object owned by services.NotificationCenter and doesn't share
    // ownership, so the center must still exist when the platform ends.
    services.PlatformEnds.Add([&center = *services.NotificationCenter] { center.End(); });
    return true;
}

bool MakeLeaderboards(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    // The file name contains no account, unlike the folders of the configuration cache and the
    // player journey, which are chosen by FolderOfPlayer().
    const FilePersistency cache((build.StoragePath() / "platform_leaderboard_cache.json").string());
    services.Leaderboards = std::make_shared<LeaderboardsService>(platform.NetworkClient(), platform.Account(), cache,
                                                                  platform.Metrics(), platform.Logger());
    return true;
}

bool MakeMailbox(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    services.Mailbox =
        std::make_shared<MailboxService>(platform.NetworkClient(), platform.Logger(), platform.Identification(),
                                         platform.DeviceInfo(), build.mailboxOptions);
    return true;
}

bool MakeFriends(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    // Both ways to get a deep link service are named in the message: the call on the builder alone
    // isn't enough without domains in the settings.
    if (!services.DeepLink) {
        ReportUnavailable(platform, "Friends", "WithDeepLink(), and domains in settings/DeepLinkConfig.json");
        return false;
    }
    services.Friends =
        std::make_shared<FriendsService>(services.Analytics, platform.NetworkClient(), platform.Account(),
                                         services.DeepLink, platform.Logger(), build.friendsOptions);
    return true;
}

// The chat client and the management client depend on separate options, so a game can have either,
// both or neither. The result is true in all these cases.
bool MakeChat(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (build.chatOptions) {
        services.Chat = std::make_shared<ChatClient>(
            *build.chatOptions, ChatClient::Services{platform.NetworkClient(), platform.Identification(),
                                                     platform.Logger(), platform.Metrics()});
        // The game's handler runs right here, while the services are still being built. It gets
        // the chat client, but services.ChatManagement isn't set by this function until later.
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

/// Returns the name of the folder with the player's cached data. Account ids come from a server, so an id that isn't a
/// plain file name is replaced by its hash.
std::string FolderOfPlayer(const std::string& account) {
    // An id such as "../x" would lead out of the cache folder, so its hash is used: 64 hexadecimal
    // digits, which are a plain name themselves. An empty id is hashed too; otherwise its files
    // would land directly in the parent folder.
    return IsPlainName(account) ? account : Engine::Hex(Engine::Sha256(account));
}

bool MakeConfiguration(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    using namespace Configuration;
    const PlatformIdentification& who = platform.Identification();
    const PlatformLogger& logger = platform.Logger();
    const Engine::WorldOptions& world = Engine::World::Current().Options();
    const std::string_view environment = ToLowercaseString(who.Environment());
    // The folder is worked out at each call and not once, so it follows the player id that the
    // network client reports at that moment. For the player "42" it ends in "configuration-data",
    // the environment in lowercase, and "42".
    const auto cache = [network = platform.NetworkClient(), folder = world.data / "configuration-data" / environment] {
        return ScopeFiles(folder / FolderOfPlayer(network.PlayerId()));
    };

    // The manager gets the providers in this order: the network, the copy on disk and, if the
    // settings enable it, the files delivered with the game's content.
    ConfigurationManager::Providers providers;
    providers.push_back(std::make_unique<RemoteConfigurationProvider>(
        RemoteConfigurationProvider::Services{platform.NetworkClient(), who, platform.DeviceInfo(), logger,
                                              services.Singular},
        [] { return Engine::MachineInfo::HasNetwork(); }));
    // Reads what the DiskCacheWriter below stores. Both need the same `cache` function and the
    // same game version, or the reader would look in another place or for another version than the
    // writer used.
    providers.push_back(std::make_unique<DiskCacheProvider>(logger, cache, who.GameVersion()));
    const auto& settings = ConfigurationManagerSettings::Data();
    if (settings.EnableLocalFallbackConfigs) {
        providers.push_back(std::make_unique<BuildConfigurationProvider>(
            logger, world.content / settings.GetConfigsFolderPathFromResources(environment)));
    }
    // The providers are moved because the list holds unique pointers, which can't be copied;
    // `providers` must not be used afterwards.
    services.Configuration = std::make_shared<ConfigurationManager>(
        build.configurationOptions, std::move(providers),
        std::make_unique<DiskCacheWriter>(logger, cache, who.GameVersion()), logger, platform.Metrics());
    return true;
}

bool MakeRemoteConfig(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    // A/B tests get their configuration through the remote config. A game that asked for the tests
    // alone gets a message naming the missing call, and neither service is created.
    if (!build.shouldUseRemoteConfig) {
        if (build.shouldUseABTest) ReportUnavailable(platform, "ABTest", "WithRemoteConfig()");
        return false;
    }
    if (!HasAnalytics(platform, services, "RemoteConfig")) return false;
    const PlatformServiceHosts& hosts = platform.NetworkClient().Hosts();
    const PlatformEnvironment environment = platform.Identification().Environment();
    services.RemoteConfig = std::make_shared<RemoteConfig>(
        RemoteConfigApiCredentials::DefaultCredentials(hosts.RemoteConfigHost, environment),
        RemoteConfig::Services{platform.DeviceInfo(), platform.Identification(), platform.TrackingTransparency()});
    // Holds a plain reference, so the remote config must outlive this registration.
    services.PlatformEnds.Add([&config = *services.RemoteConfig] { config.End(); });
    if (build.shouldUseABTest) {
        // Create this after the remote config: unless the game provides a configuration of its
        // own, ABTest keeps a reference to this object, subscribes to its changes and gives it
        // parameters in its constructor.
        services.ABTest = std::make_shared<ABTest>(build.abTestOptions, *services.RemoteConfig, hosts.ExperimentsHost);
    }
    return false;
}

/// Creates the wallet. It belongs to an account, so it is initialized at login.
bool MakeWallet(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) {
        Engine::Log(Engine::LogLevel::Warning, "WalletOptions was set but not all dependencies are initialized.");
        return false;
    }
    services.Wallet = std::make_shared<Wallet>(platform.NetworkClient(), services.Analytics, platform.Logger());
    // Runs whenever a player logs in, so it has to cope with a wallet in any state: an initialized
    // one only refreshes its balance, one that is being initialized is left alone, and otherwise
    // initialization begins. The options are copied, because a login can come long after this
    // function has returned.
    const auto start = [&wallet = *services.Wallet, options = build.walletOptions] {
        if (wallet.IsInitialized()) {
            wallet.GetWalletBalance(false);  // another player may have logged in
        } else if (!wallet.IsInitializing()) {
            wallet.Initialize(options);
        }
    };
    // Tells the game that its wallet won't start because the login failed. After a successful
    // initialization, a later failed login isn't reported here, since the wallet has already been
    // handed over.
    const auto fail = [&wallet = *services.Wallet, options = build.walletOptions](const PlatformAccountError& error) {
        if (wallet.IsInitialized() || !options.Initialized) return;
        options.Initialized(&wallet, WalletError{WalletErrorType::NotInitialized, error.Message});
    };
    AtEachPlayer(platform.Account(), services.Logins, start);
    // Logins keeps the subscription. Both handlers refer to the wallet directly, so it must not be
    // destroyed before them.
    services.Logins += platform.Account().OnFailedToAuthenticate().Subscribe(fail);
    // Covers a player who was logged in before the subscriptions above were made.
    if (platform.Account().Status() == AuthenticationStatus::Authenticated) start();
    return true;
}

// Fills the gaps in the game's options from the wallet. What the game provides wins, separately
// for each part: with its own charger but no currency converter, it gets a warning about the
// charger and the wallet's converter. The options are taken by value, so those of the build stay
// unchanged.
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

/// Creates the store. With a wallet, it is initialized at login, because the wallet belongs to an account.
bool MakeStore(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    if (!services.Analytics) {
        Engine::Log(Engine::LogLevel::Warning, "StoreOptions was set but not all dependencies are initialized.");
        return false;
    }
    const PlatformLogger& logger = platform.Logger();
    PlatformIdentification& who = platform.Identification();
    // The identity given here describes the player at this moment; the subscription below replaces
    // it whenever the player is updated.
    services.Purchases =
        std::make_shared<Purchases>(PurchasesIdentity::Of(who), logger, platform.NetworkClient(), services.Analytics);
    // The handler reads the identity again from `who` instead of using the event's argument. It
    // therefore needs the platform's identification to live as long as the subscription.
    services.Logins += who.PlayerUpdated.Subscribe(
        [&purchases = *services.Purchases, &who](const auto&) { purchases.SetPlayer(PurchasesIdentity::Of(who)); });
    services.PlatformEnds.Add([&purchases = *services.Purchases] { purchases.End(); });
    // The wallet must have been made by now if there is to be one. Otherwise the store takes the
    // game's options as they are, without the wallet's charger and converter, and starts without
    // waiting for a login.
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
    // This keeps the store alive after the function returns, which the reference captured below
    // relies on.
    services.Store = store;
    const auto start = [&store = *store] { store.InitializeOrUpdate(); };
    AtEachPlayer(platform.Account(), services.Logins, start);
    // Without a wallet, the store starts now. With one, it starts now only if a player is logged
    // in already; otherwise the registration above starts it at the login.
    if (!services.Wallet || platform.Account().Status() == AuthenticationStatus::Authenticated) start();
    return true;
}

// No other service is required here: services.Analytics is handed over whether or not it is set.
bool MakeClans(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    services.Clans =
        std::make_shared<ClansCenter>(services.Analytics, platform.NetworkClient(), platform.Account(),
                                      platform.Identification().TenantId(), platform.Logger(), build.clansOptions);
    return true;
}

bool MakeAudiences(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    // The API token comes from these options, so there is nothing to call the audiences with if
    // they are absent.
    if (!build.liveOpsOptions) return false;
    const PlatformIdentification& who = platform.Identification();
    services.Audiences = std::make_shared<Audiences>(
        platform.NetworkClient(),
        Audiences::Caller{who.TenantId(), who.Player().AccountId(), build.liveOpsOptions->ApiToken});
    return true;
}

bool MakePlayerJourney(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    // These two conditions and the next two end quietly, without a log. Only a missing metagame,
    // further down, is reported.
    if (!build.liveOpsOptions || platform.NetworkClient().Hosts().PlayerJourneyHost.empty()) return false;
    if (!services.Analytics || !services.PopupOffers) return false;
    // An adapter from the game's options takes precedence. The connection service is wrapped only
    // if there is none, and if both are missing, the player journey can't be created.
    auto metagame = build.playerJourneyOptions.PlayerJourneyMetagameAdapter;
    if (!metagame && services.MetagameConnection) {
        metagame = std::make_shared<Journeys::PlayerJourneyMetagameConnectionAdapter>(services.MetagameConnection);
    }
    if (!metagame) {
        platform.Logger().LogError(
            "No metagame implementation was provided to the Player Journey service. Please provide it by using the "
            "Metagame Connection service (via HarrowenPlatformBuilder.WithMetagameConnection()) or by providing an "
            "adapter (via PlayerJourneyOptions).");
        const std::string missing = "Metagame Client is null";
        platform.Logger().LogError("[PlayerJourney] Initialization Failed: " + missing);
        // Analytics can be used without another check, because the function has returned above if
        // they are missing.
        services.Analytics->SendEvent("player-journey:sdk-initialization-error", {{"error_message", missing}}, false);
        return true;
    }
    const PlatformIdentification& who = platform.Identification();
    // The folder is chosen once, from the account id at the time of creation.
    services.PlayerJourney = std::make_shared<Journeys::PlayerJourneyManager>(
        Journeys::PlayerJourneyManager::Services{{platform.NetworkClient(), platform.Logger(), services.Analytics, who,
                                                  platform.DeviceInfo(), platform.TrackingTransparency()},
                                                 *services.PopupOffers,
                                                 platform.ApplicationEvents(),
                                                 std::move(metagame)},
        *build.liveOpsOptions, build.playerJourneyOptions,
        build.StoragePath() / "player-journey" / FolderOfPlayer(who.Player().AccountId()));
    return true;
}

bool MakeCrossPromo(HarrowenPlatform& platform, const HarrowenPlatformBuild& build, OptionalServices& services) {
    // One message covers both conditions, so it names both even if only one is unmet.
    if (!services.Analytics || platform.NetworkClient().Hosts().DeepLinkHost.empty()) {
        ReportUnavailable(platform, "CrossPromo", "WithAnalytics() and a DeepLinkHost");
        return false;
    }
    const PlatformLogger& logger = platform.Logger();
    // Either pointer may be null: MakePlayerJourney(), for example, creates nothing without
    // live-ops options. The adapters below get them without ownership, so `services` must keep
    // both objects for as long as the cross promotion uses them.
    Journeys::PlayerJourneyManager* journeys = services.PlayerJourney.get();
    PopupOffers* popups = services.PopupOffers.get();
    services.CrossPromo = std::make_shared<CrossPromoService>(
        CrossPromoService::Services{CrossPromoCacheManager(build.StoragePath(), logger), services.Analytics,
                                    platform.NetworkClient(), logger, platform.Identification(), platform.DeviceInfo(),
                                    platform.TrackingTransparency(), platform.ApplicationEvents(),
                                    services.DeepLink.get()},
        std::make_unique<CrossPromoEventAdapter>(journeys, popups, logger),
        std::make_shared<CrossPromoActionDelegateAdapter>(popups, journeys, logger));
    // As with the other services that have an End(), the registered lambda doesn't keep the object
    // alive.
    services.PlatformEnds.Add([&promotions = *services.CrossPromo] { promotions.End(); });
    return true;
}

}  // namespace

std::vector<ServiceRow> MoreServices() {
    // The named rows are in alphabetical order, which isn't the order of dependencies: Store
    // stands before Wallet, and CrossPromo before PlayerJourney, although each reads the other's
    // result. The row without a service name makes two objects, the remote config and the A/B
    // tests, depending on the options of the build.
    return {
        {PlatformService::Adjust, MakeAdjust},
        {PlatformService::Audience, MakeAudiences},
        {PlatformService::Chat, MakeChat},
        {PlatformService::Clans, MakeClans},
        {PlatformService::Configuration, MakeConfiguration},
        {PlatformService::CrossPromo, MakeCrossPromo},
        {PlatformService::Friends, MakeFriends},
        {PlatformService::Leaderboards, MakeLeaderboards},
        {PlatformService::Mailbox, MakeMailbox},
        {PlatformService::Notifications, MakeNotificationCenter},
        {PlatformService::PlayerJourney, MakePlayerJourney},
        {PlatformService::Store, MakeStore},
        {PlatformService::Wallet, MakeWallet},
        {std::nullopt, MakeRemoteConfig},
    };
}

}  // namespace Harrowen::Platform
