#pragma once

#include "match/net/Client.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

struct ReadyArgs {
    std::string playerId;
    std::string matchId;

    void OnSerialize(Scheme& scheme) {
        scheme.Set(playerId);
        scheme.Set(matchId);
    }
};

/// The game's way into an online match: connect, say who is ready, and learn when the match starts. The scene gives it
/// its client and router.
class MatchClient : public Engine::Component {
public:
    Engine::Event<const Engine::DisconnectInfo&> OnDisconnected;
    /// The names of those for whom the match server still waits.
    Engine::Event<const std::string&> OnWaiting;
    /// The start time on the match server's clock, in Unix milliseconds.
    Engine::Event<int64_t> OnStarted;

    void Initialize(int port, Engine::ThreadPriority priority) { client->Initialize(port, priority); }
    Engine::Task<Peer> Connect(const std::string& address, int port) { return client->Connect(address, port); }
    void Disconnect() { client->Disconnect(); }
    /// Completes with the start time. Never completes when the match server refuses; OnDisconnected tells so.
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
