/*
 * Joins this server to the cluster and keeps the list of metagame servers that calls may go to.
 * Discovery events add ids to peers or remove them. The id of a server that stops answering moves
 * from peers to gone, and a ping loop moves it back once something answers. A discovery event for
 * the same id overrides that loop, because it also takes the id out of gone.
 */
#include "match/server/cluster/QuenzaServer.h"

#include <algorithm>

#include <unistd.h>

#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/base.pb.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<QuenzaServer> registered;

void QuenzaServer::UseLocalMetagame(NQuenza::CallHandler handler) {
    cluster.CallLocally(std::move(handler));
    peers = {"local"};
    // Keeps the first OnFrame from taking this for a new connection and pinging "local".
    wasConnected = true;
    // A task in joining makes OnStart return early, so this must be called before OnStart to
    // prevent a real Join.
    if (!joining) joining = Engine::Yield();
}

void QuenzaServer::OnStart() {
    if (joining) return;
    joining = Join();
    KeepJoining();
}

Engine::Task<> QuenzaServer::Join() {
    const Environment& settings = Environment::Current();
    char hostName[256] = {};
    ::gethostname(hostName, sizeof hostName - 1);
    return cluster.Initialize(
        {.endpoint = settings.natsUrl},
        {.endpoints = settings.etcdUrl, .etcdPrefix = settings.etcdPrefix, .serverTypeFiltersStr = R"(["metagame"])"},
        {.id = settings.serverId, .type = "game", .hostname = hostName}, NQuenza::NativeLogLevel::Info,
        [this](auto action, auto& server) { HandleServiceDiscovered(action, server); });
}

Engine::Task<> QuenzaServer::KeepJoining() {
    bool told = false;
    // The first round waits for the attempt that Joining() hands out; later attempts don't replace
    // that task.
    for (Engine::Task<> attempt = joining;; attempt = Join()) {
        std::string problem;
        try {
            co_await attempt;
            co_return;
        } catch (const Engine::TaskCancelled&) {
            co_return;
        } catch (const std::exception& error) {
            problem = error.what();
        }
        if (!std::exchange(told, true)) {
            Logger::LogError("<QuenzaServer> {problem}. Retrying; the room takes no matches until then", problem);
        }
    }
}

void QuenzaServer::HandleServiceDiscovered(NQuenza::ServiceDiscoveryAction action, const NQuenza::Server& server) {
    // Removing the id first keeps a repeated ServerAdded from listing it twice, and drops a server
    // whose new metadata no longer fits.
    std::erase(peers, server.id);
    gone.erase(server.id);
    if (action == NQuenza::ServiceDiscoveryAction::ServerAdded && IsUsable(server)) peers.push_back(server.id);
}

bool QuenzaServer::IsUsable(const NQuenza::Server& server) {
    try {
        auto metadata = Engine::FromJson<ServerMetadata>(std::string_view(server.metadata));
        return metadata.stack == Environment::Current().stack;
    } catch (const Engine::JsonError&) {
        return false;
    }
}

const std::string& QuenzaServer::AnyPeer() const {
    if (peers.empty()) throw NQuenza::NotDelivered("No metagame servers available");
    // The result refers into peers, so a caller that waits must copy it, as Rpc does.
    return peers[size_t(GetWorld().Randoms().Range(0, int(peers.size())))];
}

void QuenzaServer::OnFrame() {
    cluster.Poll();
    const bool connected = cluster.Connected();
    if (std::exchange(wasConnected, connected) || !connected) return;
    // After a restart of the message bus, the metagame servers also need a moment to reconnect.
    for (const std::string& peer : std::vector(peers)) AwaitReturn(peer);
}

void QuenzaServer::HandlePeerGone(const std::string& peer) {
    if (std::find(peers.begin(), peers.end(), peer) == peers.end()) return;  // already known
    Logger::GetLogger()->LogWarning("<QuenzaServer> The metagame server {id} is gone", peer);
    AwaitReturn(peer);
}

Engine::Task<> QuenzaServer::AwaitReturn(std::string peer) {
    std::erase(peers, peer);
    gone.insert(peer);
    while (gone.contains(peer)) {
        auto ping = cluster.Rpc<protos::Response>(peer, {"metagame", "matchRemote", "ping"}, protos::Response());
        bool isThere = true;  // any answer will do
        try {
            co_await ping;
        } catch (const NQuenza::NotDelivered&) {
            isThere = false;
        } catch (const NQuenza::NotAnswered&) {
            isThere = false;
        } catch (const std::exception&) {
        }
        // During the ping, a discovery event may have taken the id out of gone. Adding it here as
        // well could then list it twice or bring back a removed server.
        if (isThere && gone.erase(peer) > 0) peers.push_back(peer);
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(1));
    }
}

}  // namespace Stratolance::Match
