#include "match/server/cluster/QuenzaServer.h"

#include <algorithm>

#include <unistd.h>

#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "match/server/settings/Environment.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<QuenzaServer> registered;

void QuenzaServer::UseLocalMetagame(NQuenza::CallHandler handler) {
    cluster.CallLocally(std::move(handler));
    peers = {"local"};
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
        Logger::LogError("<QuenzaServer> {problem}", problem);
        if (fallback) co_return UseLocalMetagame(fallback);
    }
}

void QuenzaServer::HandleServiceDiscovered(NQuenza::ServiceDiscoveryAction action, const NQuenza::Server& server) {
    std::erase(peers, server.id);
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
    return peers[size_t(GetWorld().Randoms().Range(0, int(peers.size())))];
}

}  // namespace Stratolance::Match
