#pragma once

#include <map>

#include "engine/world/Entity.h"
#include "match/server/cluster/QuenzaCluster.h"
#include "support/LocalServer.h"

namespace Support {

/// The message bus and the service discovery of a cluster.
struct ClusterServers {
    LocalServer nats{"nats-server",
                     {"-c", "src/match/server/cluster/nats-server.conf", "-a", "127.0.0.1", "-p", "{port}"}};
    LocalServer etcd{
        "etcd",
        {"--data-dir", "{folder}/data", "--listen-client-urls", "http://127.0.0.1:{port}", "--advertise-client-urls",
         "http://127.0.0.1:{port}", "--listen-peer-urls", "http://127.0.0.1:0", "--initial-advertise-peer-urls",
         "http://127.0.0.1:1", "--initial-cluster", "default=http://127.0.0.1:1"}};

    std::string NatsUrl() const { return "nats://127.0.0.1:" + std::to_string(nats.Port()); }
    std::string EtcdUrl() const { return "http://127.0.0.1:" + std::to_string(etcd.Port()); }
};

/// A metagame server in the cluster that answers match servers as the test defines.
class MetagamePeer : public Engine::Component {
public:
    /// All calls so far except for pings, such as "metagame.matchRemote.endMatch".
    std::vector<std::string> calls;
    /// Seconds until the cluster forgets this server if it crashes. If they are few, it may also forget a running
    /// server on a busy machine. Set it before Join.
    int registrationSeconds = 60;

    Engine::Task<> Join(const ClusterServers& servers, const std::string& id = "metagame-1",
                        const std::string& metadata = R"({"stack": "default"})") {
        cluster.Serve([this](std::string route, std::string bytes) {
            if (!route.ends_with(".ping")) calls.push_back(route);
            auto answer = answers.find(route.substr(route.rfind('.') + 1));
            if (answer == answers.end()) throw std::runtime_error("No answer to " + route);
            return answer->second(bytes);
        });
        return cluster.Initialize({.endpoint = servers.NatsUrl(), .maxReconnectionAttempts = 2},
                                  {.endpoints = servers.EtcdUrl(),
                                   .etcdPrefix = "stratolance/",
                                   .serverTypeFiltersStr = "[]",
                                   .heartbeatTTLSec = registrationSeconds},
                                  {.id = id, .type = "metagame", .metadata = metadata}, NQuenza::NativeLogLevel::Error,
                                  [](auto&&...) {});
    }
    /// Answers a method with the result of the function, which receives the argument and may throw.
    template <class Args, class Function>
    void Answer(const std::string& method, Function function) {
        answers[method] = [function](const std::string& bytes) -> Engine::Task<std::string> {
            Engine::TaskSource<std::string> reply;
            try {
                reply.Complete(Protocol::Encode(function(Protocol::Decode<Args>(bytes).value())));
            } catch (...) {
                reply.Fail(std::current_exception());
            }
            return reply.GetTask();
        };
    }
    /// Never answers calls of this method.
    void KeepSilent(const std::string& method) {
        answers[method] = [](auto&) { return Engine::TaskSource<std::string>().GetTask(); };
    }

    void OnFrame() override { cluster.Poll(); }

private:
    std::map<std::string, std::function<Engine::Task<std::string>(const std::string& bytes)>> answers;
    NQuenza::QuenzaCluster cluster;
};

}  // namespace Support
