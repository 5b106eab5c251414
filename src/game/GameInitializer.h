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
class MissedMatches;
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

/// One run of the game, from the loading screen to its end: connects to the metagame server, logs the player in, loads
/// configuration and assets, starts the game's services and shows the hangar. Its ConnectionLoss mends what breaks.
/// Main thread only.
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

    /// The scenes of the hangar are there.
    void Initialize();
    /// Without a server: the player learns to fly. The game starts anew when he can.
    Engine::Task<> InitializeOfflineOnboarding();

    void SetActiveScene(std::string_view sceneName);
    bool IsConnected() const;
    /// As if the connection had broken.
    void ForceDisconnect();
    ConnectionLoss& Connection() { return *connection; }

    /// Once: for developers. The interface comes back if they have hidden it.
    void ShowDebugConsole();

    void OnPause(bool paused);
    void OnFocus(bool focus);

private:
    // The way to the hangar
    void PresentWireframe();
    /// Those of another's server.
    void FindNewsAndHelp();
    void InitializeClient();
    void Connected(bool again);
    Engine::Task<> StartUp();
    Engine::Task<> RequestPlayerAccount();
    /// A login's reply brings the server's.
    void HookTime(int64_t unixSeconds);
    protos::AircraftTable HookArgAircraft();
    Engine::Task<> DownloadAssets();
    void InitializeGame();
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
    /// Null if the player has named a server.
    std::unique_ptr<OwnServer> ownServer;
    /// The store for such a server. Null with our own, which has one.
    std::unique_ptr<LocalBilling> billing;
    std::unique_ptr<AdsLimiter> adsLimiter;
    std::unique_ptr<VideoAdsMediation> ads;
    std::unique_ptr<ConnectionLoss> connection;
    std::unique_ptr<Harrowen::MetagameBase::MetagameClient> client;
    std::unique_ptr<QueuedRequestHandler> requestHandler;
    std::unique_ptr<MetagameRequestorCollection> requestors;
    std::unique_ptr<MissedMatches> missedMatches;
    std::unique_ptr<ClockWatch> clockWatch;
    std::unique_ptr<DeepLinkManager> deepLinks;
    std::unique_ptr<NotificationsManager> notifications;
    std::unique_ptr<ReminderController> reminders;
    Engine::Subscriptions subscriptions;

    /// Of the table of aircraft that this game has.
    std::string aircraftHash;
    /// The player has been in the hangar.
    bool started = false;
    bool startingUp = false;
    /// This run, as a session.
    bool counted = false;
    /// On the way there the connection broke, and there is another one.
    bool reconnected = false;
};

}  // namespace Stratolance
