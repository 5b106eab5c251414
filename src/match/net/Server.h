#pragma once

#include "match/net/Transport.h"

namespace Stratolance::Match {

/// The match server's UDP port and the players connected to it.
class Server : public Transport {
public:
    Server();

    Engine::Event<const Engine::ReliablePeerPtr&> OnPeerConnected;

    /// Opens the port. Called again for the next match, it drops all players without a word; they see a time-out.
    void Initialize(Engine::ThreadPriority priority, int maxConnectedPeers);
    void Send(std::string_view data, Engine::Delivery delivery) override;
    /// The one it listens on; before Initialize the one it will ask for, where 0 lets the system choose.
    int Port() const { return manager ? manager->Port() : port; }
    void SetPort(int value) { port = value; }
    /// A bad connection, for tests and developers.
    void Simulate(const Engine::LinkConditions& conditions);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;
    void OnDestroy() override { manager.reset(); }

private:
    int port = 8080;
    int disconnectTimeout = 5000;
    int pingInterval = 1000;
    int updateTime = 10;
    bool simulateLatency = false;
    bool simulatePacketLoss = false;
    int simulationMinLatency = 0;
    int simulationMaxLatency = 0;
    int simulationPacketLossChance = 0;  // percent

    int connectedPeersLimit = 6;
    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
};

}  // namespace Stratolance::Match
