/*
 * Builds the game's services and leads from the launch to the hangar, then follows scene changes,
 * pauses and lost connections. Initialize presents the loading screen and prepares the client.
 * Once there is a connection, Connected creates the requestors and launches StartUp, a coroutine
 * that goes through login, configuration and downloads until InitializeGame hands the services to
 * the screens and LoadGameMenu opens the hangar. Members are filled along this path, so started
 * and several pointers tell how far it has come. The callbacks in subscriptions use this object,
 * so the destructor ends them before it takes the rest apart.
 */
#include "game/GameInitializer.h"

#include "analytics/AnalyticsEvent.h"
#include "analytics/MMPAttributionManager.h"
#include "analytics/connection/NetMetricsReporter.h"
#include "core/audio/AudioManager.h"
#include "core/badges/BadgeSystem.h"
#include "core/device/CrashReportingManager.h"
#include "core/device/QVDeviceInfoRetriever.h"
#include "core/environment/EnvironmentChooser.h"
#include "core/input/ControllerInputManager.h"
#include "core/performance/Tessal.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/ticks/TickSystem.h"
#include "core/utilities/ClanUtils.h"
#include "core/utilities/SceneNames.h"
#include "core/utilities/ShareSheetUtils.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/OfferImpressionData.h"
#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/game/TessalConfigData.h"
#include "data/match/ControllerInputData.h"
#include "data/social/ChatPassword.h"
#include "data/social/CommunityData.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/net/PlayerKey.h"
#include "engine/render/SceneCover.h"
#include "game/CheatsSystem.h"
#include "game/ClockWatch.h"
#include "game/ConnectionLoss.h"
#include "game/DeepLinkManager.h"
#include "game/DeviceDialogs.h"
#include "game/GameReports.h"
#include "game/NotificationsManager.h"
#include "game/OwnServer.h"
#include "game/RunRecord.h"
#include "game/ServerServices.h"
#include "libs/analytics/Analytics.h"
#include "libs/assets/AddressablesUtils.h"
#include "libs/barrier/TaskBarrier.h"
#include "libs/clock/AppDateTime.h"
#include "libs/clock/GameServerTime.h"
#include "libs/html/ui/WebPage.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/GDPRHelper.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/Logger.h"
#include "libs/settings/SettingsMistake.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/facts/MetagameAnalyticsFacts.h"
#include "metagame/facts/MetagameBadgeFacts.h"
#include "metagame/leagues/MetagameLeagueRequestor.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/news/MailboxWrapper.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/platform/PlatformSetup.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/AuthFile.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "platform/HarrowenPlatform.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"
#include "protocol/account_match/aircraft_table.pb.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/debug/DebugConsoleViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/lobby/MatchmakingViewController.h"
#include "screens/match/GameplayInitializer.h"
#include "screens/match/MatchCredits.h"
#include "screens/onboarding/OnboardingController.h"
#include "screens/reminders/ReminderController.h"
#include "screens/store/ads/AdsLimiter.h"
#include "screens/store/ads/VideoAdsMediation.h"
#include "standins/billing/LocalBilling.h"
#include "ui/framework/Framework.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {
namespace {

using Scenes::HangarScene;

// Steps of the loading bar
constexpr const char* ConnectionStep = "connection";
constexpr const char* PlayerAccountStep = "player_account";
constexpr const char* LoadConfigsStep = "load_configs";
constexpr const char* AddressablesStep = "addressables";

// Names under which the loading screen is held open
constexpr const char* StartingRequester = "starting";
constexpr const char* MetagameRequester = "metagame";

// The braces fill DeviceInfo by position, so the order of the values must match the order that it
// expects.
Harrowen::MetagameBase::DeviceInfo FactsOfThisDevice() {
    QVDeviceInfoRetriever device(Dravo::Analytics::FirstInstallId(), Dravo::Analytics::AdId());
    return {device.FIU(),    device.BundleId(), device.DeviceType(), device.OSVersion(),
            device.Region(), device.Language(), device.AdId()};
}

/// Returns the hash of the aircraft table as it is now. Called once per run, because the player may edit the file while
/// they play.
std::string HashOfAircraft() {
    // An unreadable table doesn't stop the start. It is logged, and HookArgAircraft then sends an
    // empty hash with the logins.
    try {
        return ContentConfiguration().HashOf("aircraftdata");
    } catch (const std::exception& error) {
        Logger::LogError(error, "Can't read the aircraft table");
        return {};
    }
}

/// Returns the place of a mistake in the player's list of servers. Empty if there is none.
std::string MistakeInServers() {
    // Looks for two mistakes: one inside the list, and a list that lies one folder too high. The
    // second counts only if the first is absent and the built-in server has no accounts file yet.
    // With the data folder "data", it returns "data/MetagameServers.json →
    // data/settings/MetagameServers.json", so the player sees where to move the file.
    const std::string mistake = Dravo::MistakeInSettings("MetagameServers");
    const std::filesystem::path& data = Engine::World::Current().Options().data;
    const std::filesystem::path misplaced = data / "MetagameServers.json";
    // Players who already have an account on the built-in server go on. They may keep the file there for their friends.
    if (!mistake.empty() || !std::filesystem::exists(misplaced) || std::filesystem::exists(OwnServer::AccountsFile())) {
        return mistake;
    }
    return misplaced.string() + " → " + (data / "settings" / "MetagameServers.json").string();
}

}  // namespace

// The chat is built from *caches, so the class must declare caches before chat. Members are
// initialized in the order of their declaration, not in the order of this list.
GameInitializer::GameInitializer(const Collaborators& game)
    : game(game),
      caches(std::make_unique<MetagameCacheCollection>(game.configs, game.collections, game.ticks)),
      mailboxWrapper(std::make_unique<MailboxWrapper>()),
      chat(std::make_unique<ChatClient>(*caches, game.configs)),
      addressablesProgress(std::make_shared<AsyncOperationLoadProgress>(AddressablesStep)) {}

GameInitializer::~GameInitializer() {
    // Ends all callbacks first, because they would use members that are destroyed below.
    subscriptions.Clear();
    deepLinks.reset();
    // The watch ends before Disconnect, so that the intended end of the connection isn't handled
    // as a loss. The queue is sent in between, while the client can still deliver it.
    if (connection) connection->StopWatching();
    // Sends the queued requests, so that the player's last actions aren't lost.
    if (requestHandler) requestHandler->SendRest();
    if (client) {
        client->Disconnect();
        client->Destroy();
    }
    // The tick system comes from outside and has clockWatch as a runner, which is destroyed
    // together with this object.
    game.ticks.ClearRunners();
    // The dialogs, like the deep links above, work on the wireframe by reference, so both must be
    // gone before it is.
    dialogs.reset();
    wireframe.reset();
    // The factory isn't owned here and was given plain pointers to the chat and the mailbox. It
    // must drop them before these members are destroyed.
    game.factory.InjectChat(nullptr);
    game.factory.InjectNews(nullptr);
}

void GameInitializer::Initialize() {
    AnalyticsManager::ContinueSession(RunRecord::Current().analyticsSession);
    Dravo::NetMetricsReporter::ContinueSession(RunRecord::Current().connectionReports);
    CheatsSystem::Initialize();
    Dravo::WebView::SetPageFactory([](const auto& settings) { return std::make_unique<Html::WebPage>(settings); });
    // Also creates connection, which the catch block below needs to tell the player about a
    // failure. It must therefore run before InitializeClient.
    PresentWireframe();
    PlatformSetup::InitializePlatform(AuthFile::HasLocalAuthData());
    PlatformSetup::RequestAgeAssurance();
    // Enters the steps that StartUp and Connected will finish. The download isn't among them,
    // because DownloadAssets adds its own progress when it begins.
    for (const char* step : {ConnectionStep, PlayerAccountStep, LoadConfigsStep}) {
        wireframe->AddLoadProgress(std::make_shared<ZeroLoadProgress>(step));
    }
    try {
        InitializeClient();
    } catch (const std::exception& error) {
        // The built-in server also fails to start if the disk is full, because it stores accounts there.
        Logger::LogError(error, "Can't prepare the connection to a metagame server");
        // InitializeClient throws texts that are meant for the player when the list of servers has
        // a mistake or the certificate can't be read, so what() is passed on. The callback
        // captures only the app delegate and doesn't depend on this object.
        connection->TellOwnProblem(error.what(), [app = &game.appDelegate] { app->RestartGame(); });
    }
}

// Connects the help, the news and the shop that the server's configuration names. InitializeGame
// calls it first, and OnSceneChanged repeats it after each return to the hangar. The check of
// ownServer also protects the use of billing at the end, because InitializeClient creates billing
// only for servers other than the built-in one.
void GameInitializer::FindNewsAndHelp() {
    const CommunityData& told = game.configs.Community();
    if (ownServer || told.HelpURL().empty()) return;
    UseServerServices(told.HelpURL());
    if (told.CashierURL().empty()) return;
    const auto player = AuthFile::GetAuthFilePersistency().Read<Harrowen::Authentication::Player>();
    // The shop gets the player's id and the result of ChatPassword, joined by a colon. For the id
    // "p7" and the result "word", that is "p7:word".
    if (player) billing->SellFor({told.CashierURL(), player->id + ":" + ChatPassword(player->securityToken)});
}

// Builds what the game needs before it talks to a server. The wireframe must come before the deep
// links, the dialogs and the connection, because each of them receives a reference to it.
void GameInitializer::PresentWireframe() {
    reports = std::make_unique<GameReports>();
    Framework::Current().SetRootScene(Engine::World::Current().GetScenes().Active());
    wireframe = std::make_unique<SceneWireframe>(game.factory);
    deepLinks = std::make_unique<DeepLinkManager>(*wireframe, game.factory, *caches);
    wireframe->SetAndroidInputHandler(std::make_unique<AndroidKeyInput>(game.keys));
    wireframe->PresentToastView();
    wireframe->PresentCrosshairView();
    dialogs = std::make_unique<DeviceDialogs>(*wireframe);
    Engine::Device::Current().SetShareSheet([this](const Engine::Device::Invitation& invitation) {
        ViewController* screen = wireframe->TopMostViewController();
        // Only links that begin with the game's own base URL are held back on the built-in server.
        // Everything else is copied, and so is an invitation that arrives while no screen is open.
        if (ownServer && screen && invitation.link.starts_with(DeepLinkUtils::BaseURL)) {
            // Friends can't join a party here, so explain how to play together.
            auto popup = game.factory.CreateJoinPartyErrorPopup();
            popup->UpdateText(Dravo::LocalizationManager::GetLocalizedString("partyHintOwnServer"));
            return screen->PresentViewController(std::move(popup));
        }
        // The desktop has no other program that takes the invitation, so copy it for the player to paste.
        const std::string link = invitation.link.empty() ? "" : "\n" + invitation.link;
        // The link stands on a line of its own. Without a link, nothing is appended, so the copied
        // text doesn't end with an empty line.
        Engine::Device::Current().CopyText(invitation.text + link);
        wireframe->DisplayToast(Dravo::LocalizationManager::GetLocalizedString("invitationCopied"), 6);
    });
    subscriptions += wireframe->PresentedLoading.Subscribe([this] {
        game.ticks.SetEnabled(false);
        game.factory.CloseHelp();
    });
    subscriptions += Framework::Current().OnPresented.Subscribe([this](ViewController& shown) {
        // The party is starting a match, so the player must see the screen below the help centre.
        if (dynamic_cast<MatchmakingViewController*>(&shown)) game.factory.CloseHelp();
    });
    // Ticks aren't simply switched on again here, because the loading screen may also close into a
    // match, where they must stay off.
    subscriptions += wireframe->DismissedLoading.Subscribe([this] { UpdateTicks(); });
    wireframe->SetActiveScene(HangarScene);
    wireframe->Start(std::make_shared<LoadProgressMap>());
    connection = std::make_unique<ConnectionLoss>(ConnectionLoss::Collaborators{
        game.appDelegate, game.factory, game.configs, *caches, *wireframe, addressablesProgress});
    subscriptions += connection->OnConnected.Subscribe([this] { Connected(); });
    // Relies on the start having ended, because adsLimiter exists only from InitializeAds on.
    // Links that were kept during the loss are opened last.
    subscriptions += connection->OnRestored.Subscribe([this] {
        adsLimiter->CountAnew();
        // The chat's old connection may have died unnoticed, for example when the network has changed.
        chat->Disconnect();
        chat->Connect();
        deepLinks->OpenKept();
    });
    // Otherwise, the chats of the two games would disconnect each other again and again.
    subscriptions += connection->OnGaveWay.Subscribe([this] { chat->Leave(); });
    Engine::CoverScene(true);
    // Subscribed at the end, so that the first SetActiveScene above can't reach OnSceneChanged.
    // That function uses the ControllerInputManager, which InitializeGame sets up much later.
    subscriptions += wireframe->OnSceneChanged.Subscribe([this](const std::string& name) { OnSceneChanged(name); });
}

void GameInitializer::InitializeClient() {
    wireframe->ShowProgressMessage("connectingToServers");
    ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
    if (server.IsBuiltIn()) {
        // If the list of servers has a mistake, the player wants to join one of them. With the built-in server they
        // would take its bots for people.
        if (const std::string place = MistakeInServers(); !place.empty()) {
            throw std::runtime_error(Dravo::LocalizationManager::GetLocalizedString("serversFileMessage", place));
        }
        // From here on, the built-in server is reached like any other, through the same client.
        // Only the address and port are replaced by those that it reports, so it must be created
        // before they are read.
        ownServer = std::make_unique<OwnServer>();
        server = {ownServer->Address(), ownServer->Port(), false};
    } else {
        // Has no shop to sell from yet. FindNewsAndHelp calls SellFor once the configuration names
        // one and the player is known.
        billing = std::make_unique<LocalBilling>(LocalBilling::Later);
    }

    Quenza::QuenzaClientOptions options;
    options.connectionTimeout = Engine::TimeSpan::FromSeconds(10);
    if (server.quenzaUseSSL) {
        options.certificate = EnvironmentChooser::CertificateFile();
        // If the file also contains a key for players, each of them could otherwise pretend to be the server.
        options.checkKeyPin = MetagameServers::Data().keyPinning || Engine::HoldsPlayerKey(options.certificate);
        // Throws if the player may not read the file, for example because they have copied it with sudo.
        if (!Engine::ReadFile(options.certificate)) throw std::runtime_error(ConnectionLoss::WishForCertificate());
    }
    Harrowen::MetagameBase::MetagameClient::Handshake handshake;
    // A server with several addresses tells each game to reach the chat and the matches by the same one.
    handshake["host"] = server.quenzaServerURL;
    // ownServer is set only in the built-in branch above, so no other server receives this entry.
    if (ownServer) handshake["password"] = ownServer->Password();
    if (EnvironmentChooser::IsStagEnvironment()) handshake["stack"] = EnvironmentChooser::CurrentStack();
    client = std::make_unique<Harrowen::MetagameBase::MetagameClient>(
        Harrowen::MetagameBase::MetagameClient::Options{server.quenzaServerURL, server.quenzaServerPort, 0, handshake},
        FactsOfThisDevice(), std::make_unique<Quenza::QuenzaClient>(options));
    requestHandler = std::make_unique<QueuedRequestHandler>([this] { connection->OnRequestRefused(); }, *client);

    // Watching begins before Connect, so that a failure of the very first attempt is noticed too.
    // The last argument tells whether the game runs the server itself.
    connection->Watch(*client, *requestHandler, ownServer != nullptr);
    client->Connect();
}

// Meant for the first connection only. A second call would add the hooks again and launch a second
// StartUp. Later connections are announced by OnRestored instead.
void GameInitializer::Connected() {
    requestors = std::make_unique<MetagameRequestorCollection>(*client, *requestHandler, *caches, game.configs,
                                                               game.collections, game.ticks);
    connection->SetRequestors(*requestors);
    subscriptions += caches->party->OnKicked.Subscribe([this] {
        if (!caches->party->HasParty()) return;
        wireframe->DisplayToast(Dravo::LocalizationManager::GetLocalizedString("partyKickToast"), 4);
        AnalyticsManager::PartyKickReceived();
    });
    // A login either creates an account or authenticates an existing one, so each hook is added to
    // both requests. Otherwise new or returning players would be left out.
    for (auto* hooks : {&requestors->authentication->createHooks, &requestors->authentication->authenticateHooks}) {
        hooks->Add(Harrowen::MetagameBase::Hook::To<&GameInitializer::HookTime>(*this));
    }
    // Must be set before the first login, because HookArgAircraft sends this stored value and
    // doesn't compute it.
    aircraftHash = HashOfAircraft();
    for (auto* hooks :
         {&requestors->authentication->createArgHooks, &requestors->authentication->authenticateArgHooks}) {
        hooks->Add(Harrowen::MetagameBase::Hook::To<&GameInitializer::HookArgAircraft>(*this));
    }
    CheatsSystem::SetupCheats(*this);
    ReportStep(ConnectionStep);
    StartUp();
}

/// Leads from the first connection to the hangar. Wherever it needs the server, it waits until the player is logged in,
/// because the connection may be lost at any time.
Engine::Task<> GameInitializer::StartUp() {
    // Nothing awaits the task of StartUp, so no caller would handle an exception from these steps.
    // They are caught here and told to the player.
    try {
        co_await RequestPlayerAccount();
        co_await LoadConfiguration();
        // The bar first runs full for the steps that Initialize has entered. Only afterwards does
        // DownloadAssets show the progress of the download.
        co_await FillLoadingBar();
        co_await DownloadAssets();
    } catch (const std::exception& error) {
        // For example, the server may count milliseconds in the account's creation time.
        Logger::LogError(error, "Can't start the game");
        // started stays false on this path, so functions that check it keep away from services
        // that InitializeGame hasn't set up.
        client->Disconnect();
        co_return connection->TellOwnProblem(error.what(), [app = &game.appDelegate] { app->RestartGame(); });
    }
    // The connection may be lost again between the login and the moment when this coroutine goes
    // on, so the state is checked after each wait. Nothing below waits any more, so InitializeGame
    // begins with a connected client and runs through to the hangar in one go.
    do {
        co_await connection->LoggedIn();
    } while (client->IsDisconnected());
    started = true;
    connection->StartEnded();
    InitializeGame();
    Engine::CoverScene(false);
    // The loading screen is held under two names, and both must be released before it can close.
    wireframe->DismissLoading(MetagameRequester);
    wireframe->DismissLoading(StartingRequester);
    LoadGameMenu();
}

// Doesn't log in by itself. The connection does that, and this function waits for the result and
// passes the player's id to everything that reports or stores it.
Engine::Task<> GameInitializer::RequestPlayerAccount() {
    wireframe->ShowProgressMessage("loggingIn");
    const ConnectionLoss::Login login = co_await connection->LoggedIn();
    const std::string& playerId = login.player.id;
    AuthFile::KeepForServer(login.player);
    ReportStep(PlayerAccountStep);
    MMPAttributionManager::OnAuthenticate(caches->player->CreatedAt());
    GameReports::ReportLogin(playerId, login.isNewPlayer, login.seconds);
    // The argument is the reverse of isNewPlayer: true for players who already had an account.
    // Without an onboarding controller, the step is skipped.
    if (auto onboarding = OnboardingController::Instance()) onboarding->UpdateOnboardingVersion(!login.isNewPlayer);
    CrashReportingManager::SetPlayerId(playerId);
    PlatformSetup::FollowPlayer(playerId);
}

/// Loads the configuration. After an error, tries again with the next login.
Engine::Task<> GameInitializer::LoadConfiguration() {
    wireframe->ShowProgressMessage("loadingConfigs");
    const Engine::Clock& clock = Engine::World::Current().Time();
    // Ends only with a configuration. Each round first waits for a login and takes the id and
    // token from it, instead of using those of an earlier round again.
    while (true) {
        const ConnectionLoss::Login login = co_await connection->LoggedIn();
        // Taken anew in each round and after the login, so the reported time covers only the
        // request that succeeded. If that one begins at 12.0 s and ends at 13.5 s, 1.5 s are
        // reported, however many failed before.
        const double begun = clock.RealSinceStart();
        const auto error = co_await requestors->configuration->GetConfigs(login.player.id, login.player.securityToken);
        if (!error) {
            ReportStep(LoadConfigsStep);
            GameReports::ReportConfiguration(login.player.id, clock.RealSinceStart() - begun);
            // Counted only after the configuration has arrived. A start that fails before this
            // point leaves a count of 4 at 4, and a successful one makes it 5.
            EnvPlayerPrefs::SessionCount = EnvPlayerPrefs::SessionCount + 1;
            co_return;
        }
        Logger::LogError("Config loading error: Code: " + error->code + " / Message: " + error->msg);
        // Only report errors of a working connection. A lost one is replaced.
        if (client->IsConnected()) connection->OnLoginRefused(*error);
    }
}

/// Runs the loading bar to its end. Also returns if the loading screen closes before that.
Engine::Task<> GameInitializer::FillLoadingBar() {
    // The lambda gets a copy that shares its state with this one, so the loop below sees the
    // completion. The copy also keeps that state alive if the loading screen closes first and the
    // callback comes after this function has returned. Two things can end the wait, so the loop
    // checks both every 0.05 s.
    const Engine::TaskSource<> full;
    wireframe->ForceCompleteLoading([full] { full.Complete(); });
    while (!full.Done() && wireframe->IsLoading()) co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.05));
}

/// Returns the hash of this game's aircraft table. It is sent with each login, and the server compares it with that of
/// its own table.
protos::AircraftTable GameInitializer::HookArgAircraft() {
    protos::AircraftTable table;
    // Only the hash is set, and the rest of the table stays empty. The stored value makes all
    // logins of this object send the same hash.
    table.set_hash(aircraftHash);
    return table;
}

// Sets the game's server time from the time that comes with a login. Zero, negative values and
// values beyond the last date that DateTime can hold are ignored, so the former time stays in
// force. For example, 86400 is accepted and means the start of 2 January 1970 in UTC.
void GameInitializer::HookTime(int64_t unixSeconds) {
    if (unixSeconds <= 0 || unixSeconds > Engine::DateTime::MaxValue().ToUnixSeconds()) return;
    Dravo::GameServerTime::Tell(DateTimeExtensions::FromEpoch(unixSeconds));
}

Engine::Task<> GameInitializer::DownloadAssets() {
    wireframe->AddLoadProgress(addressablesProgress);
    wireframe->ShowProgressMessage("downloadingAssets", addressablesProgress);
    // Turns the callback of the download into something that a coroutine can await. The lambda's
    // copy completes the same task.
    Engine::TaskSource<> downloaded;
    AddressablesUtils::StartAddressablesDownloads(AddressablesUtils::EssentialLabel, addressablesProgress,
                                                  [downloaded] { downloaded.Complete(); });
    co_await downloaded.GetTask();
    GameReports::ReportMilestone("AppDelegateAddressablesDownloaded");
}

// Finishes a step by adding a completed progress under its name. The name must be the one that
// Initialize has used, or the entry at zero would remain beside it.
void GameInitializer::ReportStep(const char* step) {
    wireframe->AddLoadProgress(std::make_shared<CompletedLoadProgress>(step));
}

// Runs after the login and the configuration, because nearly all of it reads one of them. The
// factory gets its services first, since the screens are created from it. The ads must be ready
// before LeadThePlayer, which hands them to the reminders, and the facts are built before the
// systems that read them.
void GameInitializer::InitializeGame() {
    FindNewsAndHelp();
    game.factory.Inject(client.get(), *wireframe, *caches, requestors.get());
    game.factory.InjectChat(chat.get());
    game.factory.InjectNews(mailboxWrapper.get());
    ClanUtils::InitializeUtils(
        game.configs.DivAduz().Enabled(caches->player->HasDivAduzPass(), caches->player->Tier()));
    // Must be subscribed before LoadGameMenu presents the hangar, because that is what connects
    // the chat for the first time. Each later presentation of the hangar calls Connect again.
    subscriptions += Framework::Current().OnPresented.Subscribe([this](ViewController& screen) {
        if (dynamic_cast<HangarViewController*>(&screen)) chat->Connect();
    });
    CreditEarlierMatch();
    InitializeAds();
    if (auto gameplay = game.appDelegate.GetGameplayInitializer()) gameplay->Inject(*wireframe, *caches);
    analyticsFacts = std::make_unique<MetagameAnalyticsFacts>(*caches);
    AnalyticsManager::Setup(*analyticsFacts, game.configs);
    reports->ReportStart(*caches, game.configs, *requestors);
    if (game.configs.Tessal().Config().enabled) Tessal::Configure(game.configs.Tessal().Config());
    badgeFacts = std::make_unique<MetagameBadgeFacts>(*caches, *mailboxWrapper, *chat);
    BadgeSystem::Initialize(*badgeFacts, game.configs);
    mailboxWrapper->Initialize();
    AudioManager::Initialize();
    ControllerInputManager::Initialize(game.configs.ControllerInputData());
    // As a runner, the watch depends on the ticks, which are off outside the hangar.
    // OnSceneChanged therefore also calls it directly when the player returns.
    clockWatch = std::make_unique<ClockWatch>([] { *HangarViewController::NeedsRestart = true; });
    game.ticks.AddRunner(*clockWatch);
    game.ticks.Initialize();
    notifications = std::make_unique<NotificationsManager>(*caches, game.configs, game.collections.lootboxes);
    notifications->ScheduleNotifications();
    Dravo::Notifications::AskForPermission();
    requestors->matchmakingRegion->FindClosestRegion();
    // If this is skipped, reminders stays null, which is why OnSceneChanged checks it.
    if (RunRecord::Current().teachesNewPlayers) LeadThePlayer();
}

void GameInitializer::CreditEarlierMatch() {
    requestors->localMatch->EndEarlierMatch(
        [this](const protos::EndMatchArgs& report, const protos::EndLocalMatchResponse& reply) {
            // The result is rebuilt from the report of the match, while the rewards below come
            // from the server's reply.
            const Match::MatchResult result(report);
            const Match::PlayerEndMatchResult* own = result.GetPlayerResultById(caches->player->PlayerId());
            MatchCredits credits(*caches, game.configs, game.collections);
            credits.CreditRewards(reply.rewards().reward_list());
            const int dogTags = game.configs.IAPPiggyBanks().PointsForScore(own->score);
            credits.CreditResult(result, credits.PayOf(result), dogTags);
            // The reply names the rewards, but not the ids of the lootboxes and consumables that the account got.
            requestors->lootbox->GetLootboxes();
            requestors->consumable->GetConsumables();
            requestors->battlePass->RefreshBattlePasses(true);
        });
}

/// Starts everything that opens by itself: reminders, and the first steps of new players.
void GameInitializer::LeadThePlayer() {
    // The number of earlier reminders is kept in the RunRecord, outside this object, and is handed
    // to the new controller here.
    reminders = std::make_unique<ReminderController>(MakeReminders({.wireframe = *wireframe,
                                                                    .factory = game.factory,
                                                                    .caches = *caches,
                                                                    .requestors = requestors.get(),
                                                                    .configs = game.configs,
                                                                    .collections = game.collections,
                                                                    .ads = ads.get(),
                                                                    .adsLimiter = adsLimiter.get(),
                                                                    .newsMailbox = mailboxWrapper.get()}),
                                                     RunRecord::Current().timesReminded);
    Framework& framework = Framework::Current();
    subscriptions += framework.OnPresented.Subscribe([this](ViewController& vc) { reminders->PresentReminders(vc); });
    subscriptions += framework.OnDismissing.Subscribe([this](ViewController& vc) { reminders->DismissReminders(vc); });
    auto onboarding = OnboardingController::Instance();
    // Reminders also work without onboarding, so they are set up before this return. The other
    // order wouldn't do, because onboarding receives a reference to them.
    if (!onboarding) return;
    onboarding->Setup({*wireframe, game.factory, game.configs, *caches, *requestors, game.collections.consumables,
                       game.appDelegate.GetGameplayInitializer(), *reminders});
    // Onboarding reacts while a screen is being presented, whereas reminders wait until it has
    // been presented.
    subscriptions +=
        framework.OnPresenting.Subscribe([onboarding](ViewController& vc) { onboarding->PresentSteps(vc); });
    subscriptions +=
        framework.OnDismissing.Subscribe([onboarding](ViewController& vc) { onboarding->DismissSteps(vc); });
}

void GameInitializer::InitializeAds() {
    ads = std::make_unique<VideoAdsMediation>();
    adsLimiter = std::make_unique<AdsLimiter>(*requestors->ads, game.configs);
    game.factory.InjectAds(*ads, *adsLimiter);
    // The three conditions are passed as functions and not as values, because their answers can
    // change after this call. Each one reads the current state whenever it is asked.
    const auto purchasesReady = [this] { return requestors->store->Iap().Initialized(); };
    // Analytics also ask for the player's consent, which ads need.
    const auto analyticsReady = [] {
        // Without analytics there is nothing to wait for, so the condition holds at once. With
        // them, both the analytics and the consent helper must be ready.
        return !Dravo::Analytics::IsInstalled() ||
               (Dravo::Analytics::Initialized() && Dravo::GDPRHelper::Initialized());
    };
    const auto trackingKnown = [] {
        const auto* platform = PlatformSetup::Instance();
        // A missing platform counts as undecided, just like Pending. Any other status counts as
        // known, whichever way the player has decided.
        return platform &&
               platform->TrackingTransparency().Status() != Harrowen::Platform::TrackingTransparencyStatus::Pending;
    };
    ads->Initialize(game.configs, *caches->player, {purchasesReady, analyticsReady, trackingKnown});
}

void GameInitializer::LoadGameMenu() {
    // If a screen is already open, the music and deepLinks->Start are left out as well, so links
    // continue to be kept.
    if (wireframe->CurrentViewController()) return;
    wireframe->PresentViewController(game.factory.CreateHangarViewController());
    Engine::Log(Engine::LogLevel::Info, Engine::Format("[GameInitializer] In the hangar after {0:0.0} s",
                                                       Engine::World::Current().Time().RealSinceStart()));
    AudioManager::SendAudioEvent(AudioEvents::MusicHangar);
    AudioManager::SendAudioEvent(AudioEvents::AmbPlayHangar);
    deepLinks->Start();
}

// Scenes

void GameInitializer::SetActiveScene(std::string_view sceneName) {
    wireframe->SetActiveScene(sceneName);
}

void GameInitializer::OnSceneChanged(const std::string& sceneName) {
    wireframe->DismissToast();
    const bool inHangar = sceneName == HangarScene;
    // Dialogs are held in every scene except the hangar. On the return, Hold(false) shows a dialog
    // again that the match had interrupted.
    dialogs->Hold(!inHangar);
    if (inHangar) {
        wireframe->PresentCrosshairView();
    } else {
        wireframe->DismissChat();
        wireframe->DismissCrosshair();
        // Closes the loading screen that remains if the connection was lost while the match was loading.
        wireframe->DismissLoading(MetagameRequester);
        if (reminders && game.configs.OfferImpression().CycleRefreshers().onStartMatch) {
            reminders->RecycleReminder("OfferReminder");
        }
    }
    wireframe->PresentToastView();
    ControllerInputManager::Instance()->SwitchCurrentActionMap(inHangar ? ActionMap::Metagame : ActionMap::Gameplay);
    UpdateTicks();
    if (!inHangar) return;
    if (clockWatch) clockWatch->ExecuteOnTick();  // the clock may have changed during the match
    connection->OnReturnedToHangar();
    // Before the start has ended, the configuration may not be there yet. InitializeGame makes the
    // first call in that case.
    if (started) FindNewsAndHelp();  // there may be new messages
}

void GameInitializer::UpdateTicks() {
    // Works out the state anew from the scene and the loading screen, so it can be called after
    // either of them changes, in any order and repeatedly.
    game.ticks.SetEnabled(Scenes::IsHangarActive() && !wireframe->IsLoading());
}

// Application

void GameInitializer::OnFocus(bool focus) {
    if (wireframe) wireframe->OnAppFocus(focus);
}

void GameInitializer::ShowDebugConsole() {
    // Comes first, because the console is presented on top of a screen and would be hidden
    // together with the interface.
    ShowInterface(true);
    ViewController* screen = wireframe ? wireframe->TopMostViewController() : nullptr;
    if (!screen) return;
    // A console that is already on top is refreshed, so that a second one isn't stacked on it.
    if (auto* console = dynamic_cast<DebugConsoleViewController*>(screen)) return console->Refresh();
    // The requestors exist from Connected on, but are passed only after the start has ended. The
    // console must therefore accept null for them.
    const ScreenServices services{.wireframe = *wireframe,
                                  .factory = game.factory,
                                  .caches = *caches,
                                  .requestors = started ? requestors.get() : nullptr,
                                  .configs = game.configs,
                                  .collections = game.collections,
                                  .chat = chat.get()};
    screen->PresentViewController(std::make_unique<DebugConsoleViewController>(services, game.appDelegate));
}

void GameInitializer::OnPause(bool paused) {
    if (!paused && connection) connection->OnResumed();
    wireframe->OnAppPause(paused);
    // The chat first connects when the hangar is presented, so pauses during the start don't
    // concern it.
    if (started) chat->OnPause(paused);
    if (ads) ads->SetApplicationPaused(paused);
}

// Also false before InitializeClient has created the client, or if it failed before doing so.
bool GameInitializer::IsConnected() const {
    return client && client->IsConnected();
}

void GameInitializer::ForceDisconnect() {
    // Unlike the destructor, this leaves the connection watching, so the break is handled like any
    // other loss.
    if (client) client->ForceDisconnect();
}

}  // namespace Stratolance
