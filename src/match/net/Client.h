#pragma once

#include <optional>

#include "engine/world/Task.h"
#include "match/net/Peer.h"
#include "match/net/Transport.h"

namespace Stratolance::Match {

/// The game's connection to the match server. Received messages are passed on once per frame.
class Client : public Transport {
public:
    Client();

    /// Opens the local UDP port and drops any existing connection. If port is 0, the system chooses one.
    void Initialize(int port, Engine::ThreadPriority priority);
    /// Connects to a match server. The task fails if the server doesn't answer or refuses, if Connect is called for
    /// another address, or if Initialize is called. Throws if the client is already connected or not initialized.
    Engine::Task<Peer> Connect(const std::string& address, int port);
    void Disconnect();
    void Send(std::string_view data, Engine::Delivery delivery) override;
    /// Empty before Initialize.
    std::optional<Engine::ReliableHost::Statistics> Statistics() const;
    /// Simulates a bad connection, for tests and developers.
    void Simulate(const Engine::LinkConditions& conditions);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;
    void OnDestroy() override { manager.reset(); }

private:
    /// Times are in milliseconds.
    int disconnectTimeout = 5000;
    int pingInterval = 1000;
    int updateTime = 15;
    int maxConnectAttempts = 10;
    int reconnectDelay = 500;

    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
    std::optional<Engine::TaskSource<Peer>> connecting;
    /// The connection to the match server. Null until Connect is called.
    Engine::ReliablePeerPtr matchServer;
    bool connected = false;

    void GiveUp(const char* reason);
};

}  // namespace Stratolance::Match
