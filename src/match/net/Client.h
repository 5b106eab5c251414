#pragma once

#include <optional>

#include "engine/world/Task.h"
#include "match/net/Peer.h"
#include "match/net/Transport.h"

namespace Stratolance::Match {

/// The game's connection to the match server. Everything that arrives is handed over once per frame.
class Client : public Transport {
public:
    Client();

    /// Opens the local UDP port; 0 lets the system choose.
    void Initialize(int port, Engine::ThreadPriority priority);
    /// Fails with a time-out when nobody answers, and also when the server refuses. Throws when it is connected. An
    /// attempt that still runs gives way to one for another address, and ends with Initialize: it fails, too.
    Engine::Task<Peer> Connect(const std::string& address, int port);
    void Disconnect();
    void Send(std::string_view data, Engine::Delivery delivery) override;
    /// None before Initialize.
    std::optional<Engine::ReliableHost::Statistics> Statistics() const;
    /// A bad connection, for tests and developers.
    void Simulate(const Engine::LinkConditions& conditions);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;
    void OnDestroy() override { manager.reset(); }

private:
    int disconnectTimeout = 5000;
    int pingInterval = 1000;
    int updateTime = 15;
    int maxConnectAttempts = 10;
    int reconnectDelay = 500;

    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
    std::optional<Engine::TaskSource<Peer>> connecting;
    /// The match server, from the first attempt to reach it.
    Engine::ReliablePeerPtr matchServer;
    bool connected = false;

    void GiveUp(const char* reason);
};

}  // namespace Stratolance::Match
