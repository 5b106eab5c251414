#pragma once

#include "engine/base/Event.h"
#include "engine/base/Time.h"
#include "engine/world/Task.h"
#include "platform/services/metagameconnection/MetagameClient.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"

namespace Stratolance {

class AsyncOperationLoadProgress;
class IAppDelegate;
class MetagameCacheCollection;
class MetagameRequestorCollection;
class QueuedRequestHandler;
class RemoteConfigCollection;
class SceneWireframe;
class ViewController;
class ViewControllerFactory;

/// Logs the player in on each connection to the metagame server. If a connection is lost in the hangar or on the way
/// there, reconnects without a message if possible; otherwise shows one and waits for the player. Also shows why a
/// server refuses the player's login. Owned by GameInitializer. Main thread only.
class ConnectionLoss final : public Engine::Object {
public:
    struct Collaborators {
        IAppDelegate& appDelegate;
        ViewControllerFactory& factory;
        RemoteConfigCollection& configs;
        const MetagameCacheCollection& caches;
        SceneWireframe& wireframe;
        std::shared_ptr<AsyncOperationLoadProgress> download;
    };
    explicit ConnectionLoss(Collaborators game);

    using MetagameClient = Harrowen::MetagameBase::MetagameClient;
    /// Starts to handle the events of this connection. The client and the requests must outlive this object. Pass true
    /// for isOwnServer if the game is connected to the built-in server, whose error messages are shown unchanged.
    void Watch(MetagameClient& client, QueuedRequestHandler& requests, bool isOwnServer);
    /// Call it when this run of the game ends. Lost connections aren't restored afterwards.
    void StopWatching() { subscriptions.Clear(); }
    /// Sets the requestors that log the player in. Their OnDisconnect and OnReconnect are called from now on.
    void SetRequestors(MetagameRequestorCollection& value) { requestors = &value; }
    /// Call it when the player has reached the hangar. From then on, open screens are kept when a lost connection is
    /// restored.
    void StartEnded() { started = true; }

    struct Login {
        Harrowen::Authentication::Player player;
        /// True if the player had no account before this run of the game.
        bool isNewPlayer;
        /// Duration of the login, without earlier attempts that failed.
        double seconds;
    };
    /// Waits until the player is logged in on a working connection. It may be lost again before the caller resumes.
    Engine::Task<Login> LoggedIn();

    /// Raised at the first connection, before the login. Call SetRequestors then.
    Engine::Event<> OnConnected;
    /// Raised when the player has been logged in again after a lost connection.
    Engine::Event<> OnRestored;
    /// Raised when this game gives way to another device on which the player has logged in, also during a match. It
    /// doesn't connect again before it restarts.
    Engine::Event<> OnGaveWay;

    /// Restarts the game if the player's account changed on another device during the match.
    void OnReturnedToHangar();
    /// Tries to reconnect when the player returns to the game's window.
    void OnResumed();

    using MetagameError = Harrowen::MetagameBase::MetagameError;
    /// Disconnects and shows why the player can't log in, for example because of maintenance, a required update or a
    /// ban.
    void OnLoginRefused(const MetagameError& error);
    /// Restarts the game after a refused request. If several restarts in a row haven't helped, shows an error instead.
    void OnRequestRefused();
    /// Shows the text of an error as it is.
    void TellProblem(const std::string& problem, std::function<void()> onRetry);
    /// Shows an error of the built-in server. If the disk is full, explains that instead.
    void TellOwnProblem(const std::string& problem, std::function<void()> onRetry);

    /// Returns the message for players who have no certificate of the server, or the wrong one.
    static std::string WishForCertificate();

private:
    void OnFailedToConnect(const Quenza::NetworkError* error);
    void OnDisconnected();
    void OnKicked();
    void MendConnection();
    void Connected();
    std::optional<MetagameError> CheckLogin() const;
    /// Logs the player in on a new connection. Before the hangar has opened, creates an account if they have none.
    Engine::Task<> LogIn();
    void Restored(bool hadRequests);
    /// Restarts the game if the player's account has changed on another device.
    Engine::Task<> TakeChangesOfOtherDevice();
    void TakeNewState();
    void TransparentReconnect();
    Engine::Task<> ReconnectLater(double seconds);
    Engine::Task<> RestartLater();
    /// Shows that there is no connection, or the given reason if the player can do something about it.
    void OfferRestart(const std::string& reason = {});
    void ReplaceLogin(const std::function<void()>& onRetry);
    void LoginFailed(const MetagameError& error);
    void OnAddressablesAborted();
    void OnAccountBanned(const std::map<std::string, std::string>& metadata);
    void PresentOnTop(std::unique_ptr<ViewController> popup);
    void Cover(std::unique_ptr<ViewController> popup);
    /// Returns whether the message that there is no connection has been shown.
    bool HasGivenUp() const { return reconnRetries > MaxReconnectionRetries; }

    static constexpr int MaxReconnectionRetries = 3;

    Collaborators game;
    MetagameClient* client = nullptr;
    QueuedRequestHandler* requestHandler = nullptr;
    MetagameRequestorCollection* requestors = nullptr;
    Harrowen::MetagameBase::MetagameClientStatusEventHandler clientStatusHandler;
    Engine::Subscriptions subscriptions;
    bool isOwnServer = false;
    bool started = false;
    /// The login on the latest connection, which may be lost by now. Empty until the server has accepted it.
    std::optional<Login> login;
    bool isNewPlayer = false;
    /// True if the player's account differs from what the game has loaded. The game then restarts as soon as the player
    /// is in the hangar.
    bool isOutdated = false;
    /// Number of attempts since the last successful connection.
    int reconnRetries = 0;
    int disconnectsThisSession = 0;
    Engine::DateTime disconnectedTimestamp;
    /// When the server last closed the connection for another device, or the player last logged in again after a loss.
    Engine::DateTime contestedTimestamp;
    /// Number of the latest attempt to reconnect. Earlier attempts that are still waiting do nothing.
    int reconnection = 0;
    /// True if the player has logged in on another device. This game then stops reconnecting.
    bool playsElsewhere = false;
};

}  // namespace Stratolance
