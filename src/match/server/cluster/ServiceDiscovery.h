#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/net/WebRequest.h"
#include "match/server/cluster/ClusterRecords.h"

namespace NQuenza {

/// Makes this server known in etcd for as long as it lives, and follows the servers of the types that it looks for.
class ServiceDiscovery : public std::enable_shared_from_this<ServiceDiscovery> {
public:
    ServiceDiscovery(SDConfig config, Server self, ServiceDiscoveryListener listener, ClusterLog log);

    /// Registers and finds the others; fails when etcd can't be reached. Then keeps at it until Leave.
    Engine::Task<> Join();
    /// The others learn of it at once.
    void Leave();
    bool HasLeft() const { return left.Token().Cancelled(); }

private:
    Engine::Task<Engine::Json> Ask(std::string operation, Engine::Json question);
    /// The log has one line when etcd goes and one when it is back.
    void NoteProblem(const std::string& problem);
    void NoteSuccess();
    Engine::WebRequest Request(const std::string& operation, const Engine::Json& question) const;

    Engine::Task<> Register();
    Engine::Task<> Renew();
    Engine::Task<> KeepRegistered();

    std::string FolderOf(const std::string& type) const { return config.etcdPrefix + "servers/" + type + "/"; }
    /// Compares what is there with what was known; returns the revision of the list.
    Engine::Task<int64_t> FindServers(std::string type);
    Engine::Task<> Watch(std::string type, int64_t revision);
    Engine::Task<> KeepFinding(std::string type);
    void HandleWatchLine(std::string_view line);
    void HandlePut(const std::string& key, const std::string& value);
    void HandleDelete(const std::string& key);

    SDConfig config;
    std::vector<std::string> endpoints;
    size_t endpoint = 0;
    Server self;
    ServiceDiscoveryListener listener;
    ClusterLog log;
    std::string lease;                    // empty while not registered
    std::map<std::string, Server> known;  // by key in etcd
    bool away = false;
    Engine::CancelSource left;
};

}  // namespace NQuenza
