#pragma once

#include "match/net/Client.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

struct ReadyArgs {
    std::string playerId;
    std::string matchId;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(playerId, matchId); }
};

/// Joins an online match: connects to the match server, reports the player as ready and waits for the start. The scene
/// sets its client and router.
class MatchClient : public Engine::Component {
public:
    Engine::Event<const Engine::DisconnectInfo&> OnDisconnected;
    /// Passes the start time on the match server's clock, in Unix milliseconds.
    Engine::Event<int64_t> OnStarted;

    void Initialize(int port, Engine::ThreadPriority priority) { client->Initialize(port, priority); }
    Engine::Task<Peer> Connect(const std::string& address, int port) { return client->Connect(address, port); }
    void Disconnect() { client->Disconnect(); }
    /// Reports the player as ready. Completes with the start time, like OnStarted. Never completes if the match server
    /// refuses the player; OnDisconnected is raised instead.
    Engine::Task<int64_t> Ready(const std::string& playerId, const std::string& matchId);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    Engine::Ref<Client> client;
    Engine::Ref<Router> router;
    Engine::Subscriptions subscriptions;
    std::vector<Engine::TaskSource<int64_t>> waiting;
};

}  // namespace Stratolance::Match
