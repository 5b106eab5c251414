/*
 * Sends the player's ready message and passes the server's start message on to the waiting tasks
 * and to OnStarted.
 */
#include "match/net/MatchClient.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MatchClient> registered;

Engine::Task<int64_t> MatchClient::Ready(const std::string& playerId, const std::string& matchId) {
    // Registered before the message is sent, so the answer finds it.
    auto task = waiting.emplace_back().GetTask();
    router->SendEvent("ready", ReadyArgs{playerId, matchId});
    return task;
}

void MatchClient::OnEnable() {
    subscriptions += client->OnPeerDisconnected.Subscribe(
        [this](const Engine::ReliablePeerPtr&, const Engine::DisconnectInfo& info) { OnDisconnected(info); });
    subscriptions += router->RegisterRoute<Long>("start", [this](const Peer&, int, const Long& startTime) {
        // The list is emptied first, so a Ready call made during completion waits for the next
        // start message.
        for (auto& one : std::exchange(waiting, {})) one.Complete(startTime.value);
        OnStarted(startTime.value);
    });
}

void MatchClient::Describe(Engine::Fields& fields) {
    fields("client", client)("router", router);
}

}  // namespace Stratolance::Match
