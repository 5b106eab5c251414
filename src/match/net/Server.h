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
    /// To all but guests.
    void Send(std::string_view data, Engine::Delivery delivery) override;

    /// Whoever has just connected can be a guest until he has said who he is: he takes no player's place, hears only
    /// what is said to him alone, and has to leave after a while.
    void MakeGuest(const Engine::ReliablePeerPtr& peer);
    /// False when there is no place.
    bool MakePlayer(const Engine::ReliablePeerPtr& peer);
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

    struct Guest {
        Engine::ReliablePeerPtr peer;
        float timeLeft = 0;  // seconds
    };
    bool HasRoomFor(const std::string& address) const;

    int connectedPeersLimit = 6;
    std::vector<Engine::ReliablePeerPtr> players;
    std::vector<Guest> guests;  // who came first stands first
    Engine::ReliableListener listener;
    Engine::Subscriptions subscriptions;
    std::unique_ptr<Engine::ReliableHost> manager;
};

}  // namespace Stratolance::Match
