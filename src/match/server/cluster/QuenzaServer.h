#pragma once

#include <set>

#include "engine/world/Entity.h"
#include "match/server/cluster/QuenzaCluster.h"

namespace Stratolance::Match {

/// The match server's connection to the metagame. Each call goes to a random metagame server of the cluster.
class QuenzaServer : public Engine::Component {
public:
    /// Calls a method of a metagame service, such as "matchRemote". Fails at once if no metagame server is available.
    /// matchId is sent along, so that the server can recognise a repeated call.
    template <std::derived_from<Protocol::Message> Reply, std::derived_from<Protocol::Message> Args>
    Engine::Task<Reply> Rpc(std::string remote, std::string method, Args message, std::string matchId = {}) {
        const NQuenza::Route route{"metagame", std::move(remote), std::move(method)};
        for (;;) {
            const std::string peer = AnyPeer();
            try {
                co_return co_await cluster.Rpc<Reply>(peer, route, message, matchId);
            } catch (const NQuenza::ServerGone&) {
            }
            HandlePeerGone(peer);
        }
    }
    /// True if a metagame server seems to be available.
    bool CanCall() const { return cluster.Connected() && !peers.empty(); }
    /// Sends all calls to this handler instead of the cluster's metagame servers.
    void UseLocalMetagame(NQuenza::CallHandler handler);
    /// Completes when this server has joined the cluster. Fails if the first attempt fails; more attempts follow.
    const Engine::Task<>& Joining() const { return joining; }

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { cluster.Terminate(); }

private:
    struct ServerMetadata {
        std::string stack;
        void Describe(Engine::Fields& fields) { fields("stack", stack); }
    };

    Engine::Task<> Join();
    Engine::Task<> KeepJoining();
    void HandleServiceDiscovered(NQuenza::ServiceDiscoveryAction action, const NQuenza::Server& server);
    static bool IsUsable(const NQuenza::Server& server);
    const std::string& AnyPeer() const;
    void HandlePeerGone(const std::string& peer);
    /// Pings a lost metagame server until it answers again. Until then, calls go to other servers.
    Engine::Task<> AwaitReturn(std::string peer);

    NQuenza::QuenzaCluster cluster;
    Engine::Task<> joining;
    /// Ids of the metagame servers that may be called.
    std::vector<std::string> peers;
    /// Ids of servers that don't answer, though the cluster still lists them.
    std::set<std::string> gone;
    bool wasConnected = false;
};

}  // namespace Stratolance::Match
