#pragma once

#include "platform/services/metagameconnection/MetagameClient.h"
#include "platform/services/metagameconnection/MetagameRequestHandler.h"

namespace Harrowen::Platform {

using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;
using MetagameConnectionError = Quenza::NetworkError;

struct MetagameConnectionOptions {
    std::string host;
    int port = 0;
    MetagameBase::MetagameClient::Handshake handshakeParameters;
    /// See QuenzaClientOptions.
    std::filesystem::path certificate;
    int connectionRetries = 0;
    int connectionTimeoutInSeconds = 4;
    /// Whether to reconnect after the connection was lost. The attempts end when one succeeds, or when the game itself
    /// calls Connect() or Disconnect().
    bool isAutomaticReconnectionEnabled = true;
    /// If true, a cancelled request leaves the queue. If false, it is still sent when its turn comes.
    bool removeCancelledQueuedRequests = false;
    /// Decides what happens when a queued request fails. If null, the connection is closed.
    std::shared_ptr<MetagameBase::IErrorHandler> customQueueServerErrorHandler;
};

/// The platform account that identifies the player to the server. The token is a secret: never log or show it.
struct MetagameAccount {
    std::string tenantId;
    std::string id;
    std::string securityToken;
};

/// Functions and values that the connection needs from the rest of the platform.
struct MetagameConnectionServices {
    MetagameBase::DeviceInfo device;
    /// Returns the account, after logging it in if necessary. Empty if the login failed.
    std::function<Engine::Task<std::optional<MetagameAccount>>()> authenticate;
    /// Called for each request that has succeeded or failed, with its duration.
    std::function<void(const std::string& route, bool success, double milliseconds)> observeRequest;
    std::function<void()> countDisconnection;
    /// Called with the argument of each request when it is sent.
    std::function<void(const std::string& route, const Quenza::Body& argument)> onRequest;
    MetagameBase::LoggerSource logger = Logging::Logger::GetLogger;
};

/// The platform's own connection to a metagame server, for games that enable it. The player's platform account is sent
/// with the handshake, so no separate login is needed.
class MetagameConnection : public Engine::Object {
public:
    // Names of the platform's metrics for requests and disconnections
    static constexpr const char* RequestDurationMetric = "harrowen.platform.sdk.metagame.request_duration";
    static constexpr const char* DisconnectionsMetric = "harrowen.platform.sdk.metagame.disconnections";

    MetagameConnection(const MetagameConnectionOptions& options, MetagameConnectionServices services);
    ~MetagameConnection() override { client.Destroy(); }

    Engine::Event<> OnConnected, OnReconnected, OnKicked;
    /// The argument is null if the connection was closed normally.
    Engine::Event<const MetagameConnectionError*> OnDisconnected;
    Engine::Event<const MetagameConnectionError&> OnFailedToConnect;

    bool IsConnected() const { return client.IsConnected(); }
    /// Returns the error. Empty if the connection was made.
    Engine::Task<std::optional<MetagameConnectionError>> Connect(Engine::CancelToken token = {});
    void Disconnect(bool isForceful);

    /// Sends a request immediately, without waiting for the queue.
    template <class Reply>
    Engine::Task<MetagameReply<Reply>> Request(std::string route, Quenza::Body argument) {
        return requests.RequestOffQueue<Reply>(std::move(route), [argument = std::move(argument)] { return argument; })
            .GetAwaitable();
    }
    /// Adds a request to the queue. `argument` is called when the request is sent.
    template <class Reply>
    MetagameBase::MetagameTaskRequest<Reply> QueueRequest(std::string route,
                                                          MetagameBase::MetagameRequest::Parameters argument,
                                                          MetagameBase::RequestOptions options = {}) {
        return requests.Request<Reply>(std::move(route), std::move(argument), options);
    }
    void CancelQueuedRequest(int identifier) { requests.CancelRequest(identifier); }
    /// Sets what happens when a queued request fails. By default, the connection is closed.
    void SetQueueServerErrorHandler(std::shared_ptr<MetagameBase::IErrorHandler> handler) {
        requests.SetErrorHandler(std::move(handler));
    }

    template <class Push>
    Engine::Subscription Subscribe(const std::string& route, std::function<void(const Push&)> callback) {
        return client.Subscribe<Push>(route, std::move(callback));
    }
    void ClearRouteSubscriptions(const std::string& route) { client.Unsubscribe(route); }
    /// Stops the events of this class until Connect() is called again. Subscriptions to routes stay.
    void ClearAllSubscriptions() { client.SetStatusHandler(nullptr); }

private:
    /// Waits, then reconnects. The wait gets longer with each failed attempt.
    Engine::Task<> ReconnectLater();

    /// Reports requests, and measures their duration.
    class TimedClient : public MetagameBase::MetagameClient {
    public:
        using MetagameClient::MetagameClient;
        void Send(Quenza::QuenzaRequest request) override;
        decltype(MetagameConnectionServices::observeRequest) observe;
        decltype(MetagameConnectionServices::onRequest) onRequest;
    };

    MetagameConnectionServices services;
    /// Raised by Disconnect(), to cancel a Connect() that is still waiting.
    Engine::Event<> disconnecting;
    MetagameBase::MetagameClientStatusEventHandler status;
    TimedClient client;
    MetagameBase::MetagameRequestHandler requests;
    /// Number of attempts to reconnect since the connection was lost. Unset if no reconnection is planned.
    std::optional<int> reconnections;
    /// True if the connection was ended on purpose, by the game or by the server. It must not be restored then.
    bool mustStayDisconnected = false;
};

}  // namespace Harrowen::Platform
