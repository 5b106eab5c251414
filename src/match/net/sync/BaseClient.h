#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "match/net/FailureLog.h"
#include "match/net/sync/Connection.h"

namespace SyncKit {

/// A connection to one server. Derived classes handle its messages. All handlers run inside Process.
class BaseClient {
public:
    /// The password must match the server's.
    BaseClient(std::string address, int port, std::string password);
    virtual ~BaseClient() = default;

    /// Does nothing if the client is connected or connecting, so it can be called in every tick.
    void Connect();
    void Disconnect();
    void Send(std::string_view bytes, bool reliable);
    void Process();
    /// Closes the connection for good. Connect does nothing afterwards.
    void Terminate();

    int Ping() const { return connection ? connection->Ping() : 0; }
    int PackageLoss() const { return connection ? connection->PackageLoss() : 0; }
    virtual int GetPing() const { return Ping(); }
    /// Packet loss of all connections together, in percent.
    virtual int GetLoss() const;
    /// Number of bytes received so far.
    virtual int GetLoad() const;

protected:
    virtual void OnConnected() = 0;
    /// Called before the connection is removed, so its attributes can still be read.
    virtual void OnDisconnected() = 0;
    virtual void OnReceivePacket(std::string_view bytes) = 0;

    /// Empty if the client is neither connected nor connecting.
    std::optional<Connection> connection;

private:
    const std::string address;
    const int port;
    const std::string password;
    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
    Stratolance::Match::FailureLog failures;
};

/// A client that passes its events to callbacks.
class Client : public BaseClient {
public:
    using BaseClient::BaseClient;

    std::function<void(Connection&)> OnConnectedCallback;
    std::function<void(std::string_view)> OnReceivePacketCallback;
    std::function<void(Connection&)> OnDisconnectedCallback;

protected:
    void OnConnected() override {
        if (OnConnectedCallback) OnConnectedCallback(*connection);
    }
    void OnDisconnected() override {
        if (OnDisconnectedCallback) OnDisconnectedCallback(*connection);
    }
    void OnReceivePacket(std::string_view bytes) override {
        if (OnReceivePacketCallback) OnReceivePacketCallback(bytes);
    }
};

}  // namespace SyncKit
