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
    /// After a connection that broke, until there is another one or the application itself connects or disconnects.
    bool isAutomaticReconnectionEnabled = true;
    /// A cancelled request leaves the queue; otherwise it is still sent when its turn comes.
    bool removeCancelledQueuedRequests = false;
};

/// The platform account by which the server knows the player. The token is a secret: never log or show it.
struct MetagameAccount {
    std::string tenantId;
    std::string id;
    std::string securityToken;
};

/// What the connection needs of the rest of the platform.
struct MetagameConnectionServices {
    MetagameBase::DeviceInfo device;
    /// Logs the account in, if it isn't yet; none when that fails.
    std::function<Engine::Task<std::optional<MetagameAccount>>()> authenticate;
    /// Of each answered request.
    std::function<void(const std::string& route, bool success, double milliseconds)> observeRequest;
    std::function<void()> countDisconnection;
};

/// The platform's own connection to a metagame server, for applications that ask for it. The player's platform account
/// logs in with the handshake; there is no login of its own.
class MetagameConnection : public Engine::Object {
public:
    // Names under which the platform reports what its services count
    static constexpr const char* RequestDurationMetric = "harrowen.platform.sdk.metagame.request_duration";
    static constexpr const char* DisconnectionsMetric = "harrowen.platform.sdk.metagame.disconnections";

    MetagameConnection(const MetagameConnectionOptions& options, MetagameConnectionServices services);
    ~MetagameConnection() override { client.Destroy(); }

    Engine::Event<> OnConnected, OnReconnected, OnKicked;
    /// Null when it ended in order.
    Engine::Event<const MetagameConnectionError*> OnDisconnected;
    Engine::Event<const MetagameConnectionError&> OnFailedToConnect;

    bool IsConnected() const { return client.IsConnected(); }
    /// Completes without an error once connected.
    Engine::Task<std::optional<MetagameConnectionError>> Connect(Engine::CancelToken token = {});
    void Disconnect(bool isForceful);

    /// At once, past the queue.
    template <class Reply>
    Engine::Task<MetagameReply<Reply>> Request(std::string route, Quenza::Body argument) {
        return requests.RequestOffQueue<Reply>(std::move(route), [argument = std::move(argument)] { return argument; })
            .GetAwaitable();
    }
    /// In the queue. The argument is asked for when its turn comes.
    template <class Reply>
    MetagameBase::MetagameTaskRequest<Reply> QueueRequest(std::string route,
                                                          MetagameBase::MetagameRequest::Parameters argument,
                                                          MetagameBase::RequestOptions options = {}) {
        return requests.Request<Reply>(std::move(route), std::move(argument), options);
    }
    void CancelQueuedRequest(int identifier) { requests.CancelRequest(identifier); }
    /// Decides what a failed queued request does, in place of closing the connection.
    void SetQueueServerErrorHandler(std::unique_ptr<MetagameBase::IErrorHandler> handler) {
        requests.SetErrorHandler(std::move(handler));
    }

    template <class Push>
    Engine::Subscription Subscribe(const std::string& route, std::function<void(const Push&)> callback) {
        return client.Subscribe<Push>(route, std::move(callback));
    }
    void ClearRouteSubscriptions(const std::string& route) { client.Unsubscribe(route); }

private:
    /// Waits longer after each attempt in vain.
    Engine::Task<> ReconnectLater();

    /// Tells how long requests take.
    class TimedClient : public MetagameBase::MetagameClient {
    public:
        using MetagameClient::MetagameClient;
        void Send(Quenza::QuenzaRequest request) override;
        decltype(MetagameConnectionServices::observeRequest) observe;
    };

    MetagameConnectionServices services;
    MetagameBase::MetagameClientStatusEventHandler status;
    TimedClient client;
    MetagameBase::MetagameRequestHandler requests;
    /// Attempts since the connection broke; none while there is nothing to mend.
    std::optional<int> reconnections;
    /// Nobody wants it back: it was ended on purpose, or by the server.
    bool staysAway = false;
};

}  // namespace Harrowen::Platform
