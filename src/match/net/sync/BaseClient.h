#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "match/net/FailureLog.h"
#include "match/net/sync/Connection.h"

namespace SyncKit {

/// A connection to one server, which derived classes give a meaning. Everything happens inside Process.
class BaseClient {
public:
    /// The password is the connection key.
    BaseClient(std::string address, int port, std::string password);
    virtual ~BaseClient() = default;

    /// Does nothing while it is connected or an attempt runs, so it can be called all the time.
    void Connect();
    void Disconnect();
    void Send(std::string_view bytes, bool reliable);
    void Process();
    /// Ends for good.
    void Terminate();

    int Ping() const { return connection ? connection->Ping() : 0; }
    int PackageLoss() const { return connection ? connection->PackageLoss() : 0; }
    virtual int GetPing() const { return Ping(); }
    /// Of the whole endpoint, in percent.
    virtual int GetLoss() const;
    /// Bytes received so far.
    virtual int GetLoad() const;

protected:
    virtual void OnConnected() = 0;
    /// The connection is still there.
    virtual void OnDisconnected() = 0;
    virtual void OnReceivePacket(std::string_view bytes) = 0;

    /// None while it is neither connected nor about to be.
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

/// A ready-made client for those who want callbacks.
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
