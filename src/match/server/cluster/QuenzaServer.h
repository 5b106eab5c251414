#pragma once

#include "engine/world/Entity.h"
#include "match/server/cluster/QuenzaCluster.h"

namespace Stratolance::Match {

/// The match server's way to the metagame: calls any one of the cluster's metagame servers.
class QuenzaServer : public Engine::Component {
public:
    /// On the metagame's side of that name, such as "matchRemote". Fails at once when there is no metagame server.
    template <std::derived_from<Protocol::Message> Reply>
    Engine::Task<Reply> Rpc(std::string remote, std::string method, const Protocol::Message& message) {
        auto call = cluster.Rpc<Reply>(AnyPeer(), {"metagame", std::move(remote), std::move(method)}, message);
        co_return co_await call;
    }
    /// Instead of the cluster's metagame servers.
    void UseLocalMetagame(NQuenza::CallHandler handler);
    /// The same, but only when no cluster can be joined at the start. Set it before the first frame.
    void SetFallback(NQuenza::CallHandler handler) { fallback = std::move(handler); }
    /// Completes when it has joined the cluster; fails when that did not work at once. Then it tries on.
    const Engine::Task<>& Joining() const { return joining; }

    void OnStart() override;
    void OnFrame() override { cluster.Poll(); }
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

    NQuenza::QuenzaCluster cluster;
    NQuenza::CallHandler fallback;
    Engine::Task<> joining;
    /// The ids of the metagame servers that may be called.
    std::vector<std::string> peers;
};

}  // namespace Stratolance::Match
