#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Time.h"
#include "engine/world/Task.h"
#include "platform/services/metagameconnection/MetagameClient.h"

namespace Harrowen::Authentication {
struct Player;
}

namespace protos {
class AircraftTable;
}

namespace Stratolance {

class AdsLimiter;
class AsyncOperationLoadProgress;
class ChatClient;
class ClockWatch;
class ConnectionLoss;
class DeepLinkManager;
class DeviceDialogs;
class GameCollections;
class GameReports;
class IAppDelegate;
class KeyInputHandler;
class LocalBilling;
class MailboxWrapper;
class MetagameAnalyticsFacts;
class MetagameBadgeFacts;
class MetagameCacheCollection;
class MetagameRequestorCollection;
class NotificationsManager;
class OwnServer;
class QueuedRequestHandler;
class ReminderController;
class RemoteConfigCollection;
class SceneWireframe;
class TickSystem;
class VideoAdsMediation;
class ViewController;
class ViewControllerFactory;

/// One run of the game, from the loading screen to its end. Connects to the metagame server, loads configuration and
/// assets, starts the game's services and shows the hangar. Its ConnectionLoss logs the player in, and handles errors
/// and lost connections. Main thread only.
class GameInitializer final : public Engine::Object {
public:
    struct Collaborators {
        IAppDelegate& appDelegate;
        ViewControllerFactory& factory;
        RemoteConfigCollection& configs;
        GameCollections& collections;
        TickSystem& ticks;
        KeyInputHandler& keys;
    };
    explicit GameInitializer(const Collaborators& game);
    ~GameInitializer() override;

    /// Begins the run. Call it once the hangar's scenes are loaded.
    void Initialize();
    /// Runs the tutorial for a new player, without a server. Restarts the game when the player has finished it.
    Engine::Task<> InitializeOfflineOnboarding();

    void SetActiveScene(std::string_view sceneName);
    bool IsConnected() const;
    /// Ends the connection as if it had been lost. For tests and developers.
    void ForceDisconnect();
    ConnectionLoss& Connection() { return *connection; }

    /// Opens the debug console, or updates it if it is open. Also shows the UI again if developers have hidden it.
    void ShowDebugConsole();

    void OnPause(bool paused);
    void OnFocus(bool focus);

private:
    // Steps of the start, up to the hangar
    void PresentWireframe();
    /// Connects the game to the news, help centre and store of the server chosen in the settings, if it has them. The
    /// built-in server has its own.
    void FindNewsAndHelp();
    void InitializeClient();
    void Connected();
    Engine::Task<> StartUp();
    Engine::Task<> RequestPlayerAccount();
    Engine::Task<> LoadConfiguration();
    Engine::Task<> FillLoadingBar();
    /// Passes the server's time, in Unix seconds, to the application clock. Each answer to a login contains it. Ignores
    /// numbers that aren't a date, such as those of a server that counts milliseconds.
    void HookTime(int64_t unixSeconds);
    protos::AircraftTable HookArgAircraft();
    Engine::Task<> DownloadAssets();
    void InitializeGame();
    /// Credits the last match if the game was closed before the server had answered its report.
    void CreditEarlierMatch();
    void InitializeAds();
    void LeadThePlayer();
    void LoadGameMenu();
    void ReportStep(const char* step);

    void OnSceneChanged(const std::string& sceneName);
    void UpdateTicks();

    Collaborators game;
    std::unique_ptr<MetagameCacheCollection> caches;
    std::unique_ptr<MailboxWrapper> mailboxWrapper;
    std::unique_ptr<ChatClient> chat;
    std::unique_ptr<MetagameAnalyticsFacts> analyticsFacts;
    std::unique_ptr<GameReports> reports;
    std::unique_ptr<MetagameBadgeFacts> badgeFacts;
    std::unique_ptr<SceneWireframe> wireframe;
    std::unique_ptr<DeviceDialogs> dialogs;
    std::shared_ptr<AsyncOperationLoadProgress> addressablesProgress;
    /// The built-in server. Null if another server is chosen in the settings.
    std::unique_ptr<OwnServer> ownServer;
    /// The store for purchases on a server chosen in the settings. Null with the built-in server, which has its own.
    std::unique_ptr<LocalBilling> billing;
    std::unique_ptr<AdsLimiter> adsLimiter;
    std::unique_ptr<VideoAdsMediation> ads;
    std::unique_ptr<ConnectionLoss> connection;
    std::unique_ptr<Harrowen::MetagameBase::MetagameClient> client;
    std::unique_ptr<QueuedRequestHandler> requestHandler;
    std::unique_ptr<MetagameRequestorCollection> requestors;
    std::unique_ptr<ClockWatch> clockWatch;
    std::unique_ptr<DeepLinkManager> deepLinks;
    std::unique_ptr<NotificationsManager> notifications;
    std::unique_ptr<ReminderController> reminders;
    Engine::Subscriptions subscriptions;

    /// Hash of this game's aircraft table. Sent with each login, because the server refuses games with another table.
    std::string aircraftHash;
    /// True once the player has reached the hangar in this run.
    bool started = false;
};

}  // namespace Stratolance
