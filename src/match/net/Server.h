#pragma once

#include "match/net/Transport.h"

namespace Stratolance::Match {

/// The match server's UDP port and the players connected to it.
class Server : public Transport {
public:
    Server();

    Engine::Event<const Engine::ReliablePeerPtr&> OnPeerConnected;

    /// Opens the port. When it is called again for the next match, the remaining players are dropped without notice and
    /// see a timeout.
    void Initialize(Engine::ThreadPriority priority, int maxConnectedPeers);
    /// Sends to all players, but not to guests.
    void Send(std::string_view data, Engine::Delivery delivery) override;

    /// Makes a new connection a guest until the player has identified themselves. A guest takes no player's place,
    /// receives only messages sent to them alone, and is disconnected after 15 seconds.
    void MakeGuest(const Engine::ReliablePeerPtr& peer);
    /// Makes a guest a player. Returns false if all places are taken.
    bool MakePlayer(const Engine::ReliablePeerPtr& peer);
    /// The port that the server listens on. Before Initialize, the port that it will open; 0 lets the system choose.
    int Port() const { return manager ? manager->Port() : port; }
    void SetPort(int value) { port = value; }
    /// Sets the address of this machine on which the server listens; empty for all of them. See
    /// Engine::ReliableHostOptions.
    void SetAddress(std::string value) { address = std::move(value); }
    /// Simulates a bad connection, for tests and developers.
    void Simulate(const Engine::LinkConditions& conditions);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;
    void OnDestroy() override { manager.reset(); }

private:
    std::string address;
    /// Times are in milliseconds.
    int port = 8080;
    int disconnectTimeout = 5000;
    int pingInterval = 1000;
    int updateTime = 10;
    bool simulateLatency = false;
    bool simulatePacketLoss = false;
    int simulationMinLatency = 0;
    int simulationMaxLatency = 0;
    int simulationPacketLossChance = 0;  // percent

    struct Guest {
        Engine::ReliablePeerPtr peer;
        float timeLeft = 0;  // seconds
    };
    bool HasRoomFor(const std::string& address) const;

    int connectedPeersLimit = 6;
    std::vector<Engine::ReliablePeerPtr> players;
    std::vector<Guest> guests;  // oldest first
    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
};

}  // namespace Stratolance::Match
