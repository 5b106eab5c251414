#pragma once

#include "platform/services/metagameconnection/DeviceInfo.h"
#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::MetagameBase {

/// Notified when the state of the connection changes. The network error may be null.
class IMetagameClientStatusHandler {
public:
    virtual ~IMetagameClientStatusHandler() = default;
    virtual void OnConnected(IMetagameClient&) {}
    virtual void OnFailedToConnect(IMetagameClient&, const Quenza::NetworkError*) {}
    virtual void OnReconnected(IMetagameClient&) {}
    virtual void OnDisconnected(IMetagameClient&, const Quenza::NetworkError*) {}
    virtual void OnKicked(IMetagameClient&) {}
};

/// Raises an event for each notification.
class MetagameClientStatusEventHandler : public IMetagameClientStatusHandler {
public:
    Engine::Event<IMetagameClient&> OnConnectedEvent;
    Engine::Event<IMetagameClient&, const Quenza::NetworkError*> OnFailedToConnectEvent;
    Engine::Event<IMetagameClient&> OnReconnectedEvent;
    Engine::Event<IMetagameClient&, const Quenza::NetworkError*> OnDisconnectedEvent;
    Engine::Event<IMetagameClient&> OnKickedEvent;

    void OnConnected(IMetagameClient& client) override { OnConnectedEvent(client); }
    void OnFailedToConnect(IMetagameClient& client, const Quenza::NetworkError* error) override {
        OnFailedToConnectEvent(client, error);
    }
    void OnReconnected(IMetagameClient& client) override { OnReconnectedEvent(client); }
    void OnDisconnected(IMetagameClient& client, const Quenza::NetworkError* error) override {
        OnDisconnectedEvent(client, error);
    }
    void OnKicked(IMetagameClient& client) override { OnKickedEvent(client); }
};

/// Lines of the log that differ between the game's own connection, for which these are, and the platform's.
struct ClientLogTexts {
    const char* connecting = "Will connect to host: {0}, port: {1}";
    const char* stateOnConnect = "ConnectNetworkStateChangedEvent: {0}";
    const char* stateOnReconnect = "ReconnectNetworkStateChangedEvent: {0}";
    const char* disconnecting = "Disconnect";
    const char* disconnectingForcefully = "Force Disconnect";
    LoggerSource logger = Logging::Logger::GetLogger;
};

/// A client with its own connection to one server.
class MetagameClient : public IMetagameClient {
public:
    using Handshake = Engine::OrderedMap<std::string, std::string>;
    struct Options {
        std::string host;
        int port = 0;
        /// Number of immediate retries after a failed attempt to connect.
        int connectionRetries = 0;
        /// Values sent to the server when connecting, in addition to those that describe the device.
        Handshake handshake;
        ClientLogTexts texts = {};
    };

    MetagameClient(Options options, const DeviceInfo& device, std::unique_ptr<Quenza::QuenzaClient> connection);

    /// The handler must outlive the client or be replaced. May be null.
    void SetStatusHandler(IMetagameClientStatusHandler* handler) { statusHandler = handler; }

    /// Values that are sent to the server at the next connection.
    Handshake& HandshakeOptions() { return options.handshake; }

    void Send(Quenza::QuenzaRequest request) override;
    Engine::Subscription Listen(const std::string& route, std::function<void(Quenza::Body)> callback) override;
    void Unsubscribe(const std::string& route) override;
    bool IsConnected() const override;
    void Connect() override;
    void Reconnect() override;
    void Disconnect() override;
    void ForceDisconnect() override;
    void Destroy() override;

private:
    void Begin(bool again);
    void Attempt();
    void OnNetworkState(Quenza::QuenzaNetWorkState state, const Quenza::NetworkError* error);

    Options options;
    std::unique_ptr<Quenza::QuenzaClient> client;  // null after Destroy
    IMetagameClientStatusHandler* statusHandler = nullptr;
    int remainingAttempts = 0;
    bool reconnecting = false;
    Engine::Subscription watching;  // active from Connect() until the connection has ended
};

}  // namespace Harrowen::MetagameBase
