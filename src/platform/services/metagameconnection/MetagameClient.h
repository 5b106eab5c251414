#pragma once

#include "platform/services/metagameconnection/DeviceInfo.h"
#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::MetagameBase {

/// Hears how the connection fares. The network error may be null.
class IMetagameClientStatusHandler {
public:
    virtual ~IMetagameClientStatusHandler() = default;
    virtual void OnConnected(IMetagameClient&) {}
    virtual void OnFailedToConnect(IMetagameClient&, const Quenza::NetworkError*) {}
    virtual void OnReconnected(IMetagameClient&) {}
    virtual void OnDisconnected(IMetagameClient&, const Quenza::NetworkError*) {}
    virtual void OnKicked(IMetagameClient&) {}
};

/// Passes it on to whoever subscribes.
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

/// The client over a connection of its own to one server.
class MetagameClient : public IMetagameClient {
public:
    using Handshake = Engine::OrderedMap<std::string, std::string>;
    struct Options {
        std::string host;
        int port = 0;
        /// After a failed attempt, at once.
        int connectionRetries = 0;
        /// What the server is told besides the facts of the device.
        Handshake handshake;
    };

    MetagameClient(Options options, const DeviceInfo& device, std::unique_ptr<Quenza::QuenzaClient> connection);

    /// It must outlive the client, or be replaced; null for none.
    void SetStatusHandler(IMetagameClientStatusHandler* handler) { statusHandler = handler; }

    /// What the server is told at the next connection.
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
    Engine::Subscription watching;  // from Connect until the connection has ended
};

}  // namespace Harrowen::MetagameBase
