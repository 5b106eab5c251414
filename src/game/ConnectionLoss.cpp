#include "game/ConnectionLoss.h"

#include <cmath>

#include "analytics/AnalyticsEvent.h"
#include "core/IAppDelegate.h"
#include "core/environment/EnvironmentChooser.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/SceneNames.h"
#include "data/ContentConfiguration.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "engine/base/Format.h"
#include "engine/base/Humanizer.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/net/PlayerKey.h"
#include "game/RunRecord.h"
#include "game/ServerServices.h"
#include "game/StorePage.h"
#include "libs/clock/AppDateTime.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/requests/AuthFile.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "screens/ViewControllerFactory.h"
#include "screens/account/AccountBannedViewController.h"
#include "ui/framework/SceneWireframe.h"
#include "ui/framework/popups/GenericPopupViewController.h"

namespace Stratolance {

using Dravo::LocalizationManager;
using Dravo::LocalizationPreprocess;

namespace {
constexpr const char* LoadingRequester = "metagame";
constexpr double SecondsToRetry = 1;

}  // namespace

ConnectionLoss::ConnectionLoss(Collaborators game) : game(std::move(game)) {
    subscriptions += this->game.download->OnAborted.Subscribe([this] { OnAddressablesAborted(); });
}

void ConnectionLoss::Watch(MetagameClient& watched, QueuedRequestHandler& requests, bool isOwn) {
    using Client = Harrowen::MetagameBase::IMetagameClient;
    using Error = const Quenza::NetworkError*;
    client = &watched;
    requestHandler = &requests;
    isOwnServer = isOwn;
    client->SetStatusHandler(&clientStatusHandler);
    auto& on = clientStatusHandler;
    subscriptions += on.OnConnectedEvent.Subscribe([this](Client&) { Connected(); });
    subscriptions += on.OnFailedToConnectEvent.Subscribe([this](Client&, Error error) { OnFailedToConnect(error); });
    subscriptions += on.OnDisconnectedEvent.Subscribe([this](Client&, Error) { OnDisconnected(); });
    subscriptions += on.OnReconnectedEvent.Subscribe([this](Client&) { Connected(); });
    subscriptions += on.OnKickedEvent.Subscribe([this](Client&) { OnKicked(); });
}

void ConnectionLoss::OnFailedToConnect(const Quenza::NetworkError* error) {
    // The player has the certificate of another server, or an old one.
    if (!started && error && error->error == "Certificate") return OfferRestart(WishForCertificate());
    TransparentReconnect();
}

std::string ConnectionLoss::WishForCertificate() {
    if (Engine::IsNotValidYet(EnvironmentChooser::CertificateFile())) {
        return LocalizationManager::GetLocalizedString(
            "clockSlowMessage", Engine::ShortDate(Engine::DateTime::SystemNow(), FormatUtils::LocalCultureInfo()));
    }
    return LocalizationManager::GetLocalizedString("serverKeyMessage",
                                                   EnvironmentChooser::CurrentEnvironment().quenzaServerURL,
                                                   Engine::World::Current().Options().data.string());
}

void ConnectionLoss::OnDisconnected() {
    // A match goes on without the connection. The hangar restarts the game afterwards.
    if (!Scenes::IsHangarActive()) return requestHandler->StopRequests();
    if (requestors) requestors->OnDisconnect();
    MendConnection();
}

void ConnectionLoss::MendConnection() {
    disconnectedTimestamp = AppDateTime::UtcNow();
    ++disconnectsThisSession;
    AnalyticsEvent("QuenzaDisconnected")("CountryCode", Dravo::Region::Id())("DisconnectsThisSession",
                                                                             disconnectsThisSession)
        .Send();
    requestHandler->StopRequests();
    TransparentReconnect();
}

void ConnectionLoss::OnKicked() {
    if (requestors) requestors->OnDisconnect();
    requestHandler->StopRequests();
    // The player may have logged in on another device. To keep two games from disconnecting each other forever, the one
    // that is disconnected twice within a minute stops. It fetches the player's new state when it restarts.
    const Engine::DateTime now = AppDateTime::UtcNow();
    const bool again = now - std::exchange(contestedTimestamp, now) < Engine::TimeSpan::FromMinutes(1);
    disconnectedTimestamp = now;
    if (!again) return Scenes::IsHangarActive() ? MendConnection() : TransparentReconnect();
    playsElsewhere = true;
    OnGaveWay();
    if (!Scenes::IsHangarActive()) return;
    Cover(game.factory.CreatePlayingElsewherePopup([app = &game.appDelegate] { app->RestartGame(); }));
}

void ConnectionLoss::TransparentReconnect() {
    ++reconnRetries;
    // Before the game has started, the configuration isn't loaded yet.
    const bool allowed = !started || game.configs.Constants().TransparentReconnectionEnabled();
    if (!allowed || reconnRetries == MaxReconnectionRetries + 1) {
        AnalyticsEvent("QuenzaFailedToReconnect")("ReconnectionEnabled", allowed)("ReconnectionRetries", reconnRetries)
            .Send();
        OfferRestart();
    }
    if (allowed && !HasGivenUp()) ReconnectLater(std::pow(2, reconnRetries - 1));
}

Engine::Task<> ConnectionLoss::ReconnectLater(double seconds) {
    const int attempt = ++reconnection;
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(seconds));
    if (attempt == reconnection && client->IsDisconnected()) client->Reconnect();
}

Engine::Task<> ConnectionLoss::RestartLater() {
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(SecondsToRetry));
    if (!client->IsConnected()) game.appDelegate.RestartGame();
}

/// Restarts the game, because open screens show the old state of the account.
void ConnectionLoss::TakeNewState() {
    Engine::Log(Engine::LogLevel::Info,
                "[ConnectionLoss] The player's account has changed on another device, so the game restarts");
    game.appDelegate.RestartGame();
}

void ConnectionLoss::OnReturnedToHangar() {
    if (isOutdated) TakeNewState();
}

void ConnectionLoss::OnResumed() {
    // If the player is active on another device, returning to this window must not disconnect them there.
    if (!started || playsElsewhere || !client->IsDisconnected() || !game.wireframe.IsRestartAllowed()) return;
    if (!HasGivenUp()) return TransparentReconnect();
    ReconnectLater(SecondsToRetry);
}

/// Usually, a restart helps because the login fetches the real state. If it doesn't, show an error instead of
/// restarting forever.
void ConnectionLoss::OnRequestRefused() {
    constexpr double SecondsOfAQuickEnd = 30;
    constexpr int MostQuickEnds = 3;
    requestHandler->StopRequests();  // they may depend on the refused one
    const auto restart = [app = &game.appDelegate] { app->RestartGame(); };
    int& quickEnds = RunRecord::Current().refusalsAtStart;
    quickEnds = Engine::World::Current().Time().UnscaledNow() < SecondsOfAQuickEnd ? quickEnds + 1 : 0;
    if (quickEnds < MostQuickEnds) return restart();
    quickEnds = 0;
    Logger::LogError("The server refuses the game's requests after every restart");
    PresentOnTop(game.factory.CreateServerErrorPopup(restart));
}

void ConnectionLoss::OfferRestart(const std::string& reason) {
    if (started && !Scenes::IsHangarActive()) return;
    const auto later = [this] { RestartLater(); };
    if (!reason.empty()) return TellProblem(reason, later);
    auto popup = game.factory.CreateNetworkFailPopup(later);
    if (!isOwnServer) {
        // Shows the address, because the player may have mistyped it. The mark keeps its order below Arabic text.
        const ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
        popup->UpdateText(Engine::Format("{0}\n\u200E{1}:{2}",
                                         LocalizationManager::GetLocalizedString("failedToConnectMessage"),
                                         Engine::WithoutTags(server.quenzaServerURL), server.quenzaServerPort));
    }
    Cover(std::move(popup));
}

void ConnectionLoss::TellProblem(const std::string& problem, std::function<void()> onRetry) {
    auto popup = game.factory.CreateServerErrorPopup(std::move(onRetry));
    popup->UpdateText(Engine::WithoutTags(problem));
    PresentOnTop(std::move(popup));
}

void ConnectionLoss::TellOwnProblem(const std::string& problem, std::function<void()> onRetry) {
    constexpr uintmax_t NeededToSave = 5'000'000;
    const std::filesystem::path& folder = Engine::World::Current().Options().data;
    std::error_code unknown;
    if (std::filesystem::space(folder, unknown).available >= NeededToSave) return TellProblem(problem, onRetry);
    PresentOnTop(game.factory.CreateDiskFullPopup(folder.string(), std::move(onRetry)));
}

/// Called if the login on this device is damaged or belongs to another server. Returns to the login that this server
/// has accepted last. If there is none, offers to create a new account.
void ConnectionLoss::ReplaceLogin(const std::function<void()>& onRetry) {
    try {
        if (AuthFile::RestoreForServer()) return game.appDelegate.RestartGame();
    } catch (const std::exception& error) {
        return TellOwnProblem(error.what(), onRetry);
    }
    const auto beginAnew = [app = &game.appDelegate] {
        AuthFile::BeginAnew();
        app->RestartGame();
    };
    auto popup = std::make_unique<GenericPopupViewController>();
    const std::string title = CapitalText("accountUnusableTitle");
    if (AuthFile::IsForOtherServer()) {
        const auto keepAccount = [onRetry] {
            AuthFile::TakeToServer();
            onRetry();
        };
        popup->SetupTwoButtons({title, LocalizationManager::GetLocalizedString("otherServerKeyText")},
                               {GenericPopupButtonColor::White, CapitalText("no"), beginAnew},
                               {GenericPopupButtonColor::Green, CapitalText("yes"), keepAccount}, onRetry);
    } else {
        popup->SetupTwoButtons({title, LocalizationManager::GetLocalizedString("accountUnusableText")},
                               {GenericPopupButtonColor::White, CapitalText("tryAgain"), onRetry},
                               {GenericPopupButtonColor::Yellow, CapitalText("start"), beginAnew}, onRetry);
    }
    PresentOnTop(std::move(popup));
}

/// Closes all popups of the current screen and shows this one.
void ConnectionLoss::PresentOnTop(std::unique_ptr<ViewController> popup) {
    if (ViewController* screen = game.wireframe.CurrentViewController()) screen->DismissPresentedViewController();
    Cover(std::move(popup));
}

/// Shows the popup on the loading screen. The screens below it stay as they are.
void ConnectionLoss::Cover(std::unique_ptr<ViewController> popup) {
    game.wireframe.PresentLoadingView(LoadingRequester);
    game.wireframe.CurrentViewController()->DismissPresentedViewController();
    game.wireframe.CurrentViewController()->PresentViewController(std::move(popup));
}

void ConnectionLoss::Connected() {
    if (HasGivenUp() && game.wireframe.IsLoading()) {
        // The connection has been restored, so the message is no longer needed.
        game.wireframe.CurrentViewController()->DismissPresentedViewController();
        game.download->Resume();
    }
    const int retries = std::exchange(reconnRetries, 0);
    if (!requestors) {
        AnalyticsEvent("QuenzaConnected")("CountryCode", Dravo::Region::Id()).Send();
        OnConnected();
    } else if (retries > 0) {
        AnalyticsEvent("QuenzaReconnected")("DisconnectsThisSession", disconnectsThisSession)(
            "TimeToReconnectInMs", ExactText((AppDateTime::UtcNow() - disconnectedTimestamp).TotalMilliseconds()))
            .Send();
    }
    LogIn();
}

/// Returns the reason if the login on this device can't be used with the current server. Before the hangar has opened,
/// first tries to return to the login that the server knows.
std::optional<ConnectionLoss::MetagameError> ConnectionLoss::CheckLogin() const {
    try {
        // The login is missing if the player wanted a new account on another server, but ended the game before they got
        // it.
        if (!started && (!AuthFile::HasLocalAuthData() || AuthFile::IsForOtherServer())) AuthFile::RestoreForServer();
    } catch (const std::exception& error) {
        return MetagameError{{}, error.what(), {}};
    }
    // The player may have exchanged the certificate, for example because they are in another friend's home.
    if (!AuthFile::IsForOtherServer()) return std::nullopt;
    return MetagameError{MetagameClientErrors::NotLoggedIn, "The login is for a server with another certificate", {}};
}

Engine::Task<> ConnectionLoss::LogIn() {
    login.reset();
    if (const auto problem = CheckLogin()) co_return LoginFailed(*problem);
    const Engine::Clock& clock = Engine::World::Current().Time();
    const double begun = clock.RealSinceStart();
    bool hadRequests = requestHandler->HasQueuedRequests();
    const bool creates = !started && !AuthFile::HasLocalAuthData();
    isNewPlayer = isNewPlayer || creates;
    auto answer = creates ? requestors->authentication->Create() : requestors->authentication->Authenticate();
    const auto player = co_await answer;
    if (player.error) {
        Logger::LogError("Player account error: Code: " + player.error->code + " / Message: " + player.error->msg);
        if (client->IsConnected()) LoginFailed(*player.error);
        co_return;
    }
    if (client->IsDisconnected()) co_return;  // the next connection logs in again
    login = {*player, isNewPlayer, clock.RealSinceStart() - begun};
    game.wireframe.DismissLoading(LoadingRequester);
    hadRequests |= requestHandler->HasQueuedRequests();  // the player may have bought something during the login
    requestHandler->ResumeRequests();
    if (started) Restored(hadRequests);
}

Engine::Task<ConnectionLoss::Login> ConnectionLoss::LoggedIn() {
    while (!login || client->IsDisconnected()) co_await Engine::Yield();
    co_return *login;
}

void ConnectionLoss::Restored(bool hadRequests) {
    // If the player is active on another device, that game now logs in again. This one then stops at once, instead of
    // disconnecting it a second time.
    contestedTimestamp = AppDateTime::UtcNow();
    requestors->OnReconnect();
    OnRestored();
    if (!isOwnServer && !hadRequests && Scenes::IsHangarActive()) TakeChangesOfOtherDevice();
}

Engine::Task<> ConnectionLoss::TakeChangesOfOtherDevice() {
    if (!game.caches.DifferFromLogin()) co_return;
    // The other device may log in again, and the result of a match that ended meanwhile may still arrive.
    constexpr double SecondsToSettle = 3;
    const int attempt = reconnection;
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(SecondsToSettle));
    if (attempt != reconnection || !client->IsConnected() || !game.caches.DifferFromLogin()) co_return;
    isOutdated = true;
    if (Scenes::IsHangarActive()) TakeNewState();
}

void ConnectionLoss::LoginFailed(const MetagameError& error) {
    if (!started) return OnLoginRefused(error);
    if (!Scenes::IsHangarActive()) return client->ForceDisconnect();
    const bool isAnswer = !error.code.starts_with("QNZ-LIB");
    if (isAnswer) return OnLoginRefused(error);
    Cover(game.factory.CreateNetworkFailPopup([this] {
        client->ForceDisconnect();
        ReconnectLater(SecondsToRetry);
    }));
}

void ConnectionLoss::OnLoginRefused(const MetagameError& error) {
    const auto retry = [this] { ReconnectLater(SecondsToRetry); };
    const auto problem = error.metadata.find("problem");
    const std::string known = problem == error.metadata.end() ? "" : problem->second;
    if (known == "serverOutdated") {
        TellProblem(LocalizationManager::GetLocalizedString("serverOutdatedMessage"), retry);
    } else if (known == "otherAircraft") {
        const auto folder = std::filesystem::absolute(Engine::World::Current().Options().content / "configuration");
        // The restart reads the file again.
        const auto restart = [app = &game.appDelegate] { app->RestartGame(); };
        TellProblem(LocalizationManager::GetLocalizedString("otherAircraftMessage", folder.string()), restart);
    } else if (known == "replaced") {
        // The built-in server opens the new file when the game restarts.
        OnRequestRefused();
    } else if (known == "notStored") {
        TellOwnProblem(error.msg, retry);
    } else if (error.code == MetagameClientErrors::Maintenance && !isOwnServer) {
        Logger::LogError("GameInitializer: Maintenance Break");
        PresentOnTop(game.factory.CreateMaintenancePopup(retry));
    } else if (error.code == MetagameClientErrors::TooManyAccounts) {
        TellProblem(LocalizationManager::GetLocalizedString("tooManyAccountsMessage"), retry);
    } else if (error.code == MetagameClientErrors::UpdateRequired) {
        Logger::LogError("GameInitializer: Update Required");
        const std::string& address = StorePage::Data().address;
        const auto getIt = [address] { Engine::Device::Current().OpenUrl(address); };
        PresentOnTop(game.factory.CreateForceUpdatePopup(address.empty() ? std::function<void()>() : getIt));
    } else if (error.code == MetagameClientErrors::Forbidden) {
        OnAccountBanned(error.metadata);
    } else if (error.code == MetagameClientErrors::AccountDeleted) {
        // Retrying would never help.
        PresentOnTop(game.factory.CreateAccountDeletedPopup([app = &game.appDelegate] {
            AuthFile::ForgetPlayer();
            app->RestartGame();
        }));
    } else if (error.code == MetagameClientErrors::NotLoggedIn || AuthFile::IsDamaged()) {
        ReplaceLogin(retry);
    } else if ((isOwnServer || error.code.empty()) && !error.msg.empty()) {  // errors without a code are the game's own
        TellOwnProblem(error.msg, retry);
    } else {
        PresentOnTop(game.factory.CreateServerErrorPopup(retry));
    }
    disconnectedTimestamp = AppDateTime::UtcNow();
    client->Disconnect();
}

/// Called when the download of game files has failed and is paused.
void ConnectionLoss::OnAddressablesAborted() {
    AnalyticsEvent("AddressablesDownloadAborted").Send();
    PresentOnTop(game.factory.CreateNetworkFailPopup([progress = game.download] { progress->Resume(); }));
}

void ConnectionLoss::OnAccountBanned(const std::map<std::string, std::string>& metadata) {
    const auto told = [&](const char* key) {
        const auto found = metadata.find(key);
        return found == metadata.end() ? std::string() : found->second;
    };
    const std::string playerId = AuthFile::GetPlayerIdFromAuthFile();
    // The player's messages to the support contain this id. Without a login, it would still be that of the last
    // account, perhaps on another server. It is empty if the server has banned the address of a new player.
    if (playerId.empty()) Dravo::PlayerProfile::ForgetPlayerId();
    Dravo::PlayerProfile::SetPlayerId(playerId);
    if (const std::string help = told("helpURL"); !help.empty()) UseServerServices(help);
    // The notice links to the rules, but a server that refuses the login doesn't send its configuration.
    if (auto& constants = game.configs.Constants(); !constants.Loaded()) {
        constants.SetDefault(ContentConfiguration().Metagame().at("Constants"));
    }
    const auto bannedUntil = Engine::DateTime::Parse(told("bannedUntilDate"));
    auto notice = game.factory.CreateAccountBannedView(bannedUntil.value_or(AppDateTime::UtcNow()), told("banReason"),
                                                       playerId.substr(0, 8));
    notice->onBanOver = [app = &game.appDelegate] { app->RestartGame(); };
    PresentOnTop(std::move(notice));
}

}  // namespace Stratolance
