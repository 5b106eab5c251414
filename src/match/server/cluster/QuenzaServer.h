#pragma once

#include <set>

#include "engine/world/Entity.h"
#include "match/server/cluster/QuenzaCluster.h"

namespace Stratolance::Match {

/// The match server's way to the metagame: calls any one of the cluster's metagame servers.
class QuenzaServer : public Engine::Component {
public:
    /// On the metagame's side of that name, such as "matchRemote". Fails at once when there is no metagame server. The
    /// server learns which match the call is about, so that it can tell a repeated call.
    template <std::derived_from<Protocol::Message> Reply, std::derived_from<Protocol::Message> Args>
    Engine::Task<Reply> Rpc(std::string remote, std::string method, Args message, std::string matchId = {}) {
        const NQuenza::Route route{"metagame", std::move(remote), std::move(method)};
        for (;;) {
            const std::string peer = AnyPeer();
            auto call = cluster.Rpc<Reply>(peer, route, message, matchId);
            try {
                co_return co_await call;
            } catch (const NQuenza::ServerGone&) {
            }
            MissPeer(peer);
        }
    }
    /// Whether there is a metagame server to call, as far as one can know.
    bool CanCall() const { return cluster.Connected() && !peers.empty(); }
    /// Instead of the cluster's metagame servers.
    void UseLocalMetagame(NQuenza::CallHandler handler);
    /// Completes when it has joined the cluster; fails when that did not work at once. Then it tries on.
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
    /// Otherwise a room that has nothing to ask would count on servers that are gone, until the first player comes.
    Engine::Task<> KeepAsking();
    void HandleServiceDiscovered(NQuenza::ServiceDiscoveryAction action, const NQuenza::Server& server);
    static bool IsUsable(const NQuenza::Server& server);
    const std::string& AnyPeer() const;
    void MissPeer(const std::string& peer);
    /// Calls others until this one answers.
    Engine::Task<> AwaitReturn(std::string peer);

    NQuenza::QuenzaCluster cluster;
    Engine::Task<> joining;
    /// The ids of the metagame servers that may be called.
    std::vector<std::string> peers;
    /// Those that are gone, though the cluster still lists them.
    std::set<std::string> gone;
    bool wasConnected = false;
};

}  // namespace Stratolance::Match
