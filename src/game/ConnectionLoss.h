#pragma once

#include "engine/base/Event.h"
#include "engine/base/Time.h"
#include "engine/world/Task.h"
#include "platform/services/metagameconnection/MetagameClient.h"

namespace Stratolance {

class AsyncOperationLoadProgress;
class IAppDelegate;
class MetagameRequestorCollection;
class QueuedRequestHandler;
class RemoteConfigCollection;
class SceneWireframe;
class ViewController;
class ViewControllerFactory;

/// Mends the connection to the game's server: silently if it can, otherwise the player is asked, and the game goes on
/// looking for the server meanwhile. Tells him why a server refuses the login. The GameInitializer owns it. Main thread
/// only.
class ConnectionLoss final : public Engine::Object {
public:
    struct Collaborators {
        IAppDelegate& appDelegate;
        ViewControllerFactory& factory;
        RemoteConfigCollection& configs;
        SceneWireframe& wireframe;
        std::shared_ptr<AsyncOperationLoadProgress> download;
    };
    explicit ConnectionLoss(Collaborators game);

    using MetagameClient = Harrowen::MetagameBase::MetagameClient;
    /// From now on, for as long as both live. What the game's own server says of its troubles is shown as it is.
    void Watch(MetagameClient& client, QueuedRequestHandler& requests, bool isOwnServer);
    /// The run ends: nothing is mended any more.
    void StopWatching() { subscriptions.Clear(); }
    /// They can log the player in again, and hear of each loss.
    void SetRequestors(MetagameRequestorCollection& value) { requestors = &value; }
    /// The way to the hangar has ended: a later loss leaves everything as it is.
    void StartEnded() { started = true; }

    /// There is a connection on the way to the hangar; again tells whether one has broken before.
    Engine::Event<bool /*again*/> OnConnected;
    /// The player is logged in again after a break.
    Engine::Event<> OnRestored;

    /// What broke during a match is mended now.
    void OnReturnedToHangar();
    void OnResumed();

    using MetagameError = Harrowen::MetagameBase::MetagameError;
    /// Ends the connection and tells the player why: maintenance, a new version, a ban or something else.
    void OnLoginRefused(const MetagameError& error);
    /// Begins anew, or tells the player when that has not helped.
    void OnRequestRefused();
    /// In the words of whoever found it.
    void TellProblem(const std::string& problem, std::function<void()> onRetry);
    /// Of the game's own server: in words that help, where the reason is known.
    void TellOwnProblem(const std::string& problem, std::function<void()> onRetry);

    /// What a player is told who has no certificate of the server, or one of another.
    static std::string WishForCertificate();

private:
    void Connected(bool again);
    void OnFailedToConnect(const Quenza::NetworkError* error);
    void OnDisconnected();
    void OnKicked();
    void MendConnection();
    Engine::Task<> OnReconnected();
    void TakeNewConfiguration();
    void TransparentReconnect();
    Engine::Task<> ReconnectLater(double seconds);
    Engine::Task<> RestartLater();
    /// Because there is no connection, or for a reason that he can do something about.
    void OfferRestart(const std::string& reason = {});
    void OfferNewAccount(const std::function<void()>& onRetry);
    void ReconnectionFailed(const MetagameError& error);
    void OnAddressablesAborted();
    void OnAccountBanned(const std::map<std::string, std::string>& metadata);
    void PresentOnTop(std::unique_ptr<ViewController> popup);
    void Cover(std::unique_ptr<ViewController> popup);
    /// The player was told that there is no connection.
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
    /// The server has other prices and rules than the game has loaded. Restarts in the hangar.
    bool isOutdated = false;
    /// Since the last successful connection.
    int reconnRetries = 0;
    int disconnectsThisSession = 0;
    Engine::DateTime disconnectedTimestamp, kickedTimestamp;
    /// Counts the attempts to reconnect, so that one that was overtaken does nothing.
    int reconnection = 0;
    /// This game gave way to one on another device.
    bool playsElsewhere = false;
};

}  // namespace Stratolance
