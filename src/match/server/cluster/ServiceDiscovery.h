#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/net/WebRequest.h"
#include "match/server/cluster/ClusterRecords.h"

namespace NQuenza {

/// Registers this server in etcd while it runs, and keeps track of the other servers that it needs.
class ServiceDiscovery : public std::enable_shared_from_this<ServiceDiscovery> {
public:
    ServiceDiscovery(SDConfig config, Server self, ServiceDiscoveryListener listener, ClusterLog log);

    /// Registers this server and finds the others. Fails if etcd can't be reached. After that, the registration and the
    /// list of servers are kept up to date until Leave is called.
    Engine::Task<> Join();
    /// Removes the registration, so that other servers notice at once.
    void Leave();
    bool HasLeft() const { return left.Token().Cancelled(); }

private:
    Engine::Task<Engine::Json> Ask(std::string operation, Engine::Json question);
    /// Log that the connection to etcd is lost or restored. Repeated calls log nothing.
    void NoteProblem(const std::string& problem);
    void NoteSuccess();
    Engine::WebRequest Request(const std::string& operation, const Engine::Json& question) const;

    Engine::Task<> Register();
    Engine::Task<> Renew();
    Engine::Task<> KeepRegistered();

    std::string FolderOf(const std::string& type) const { return config.etcdPrefix + "servers/" + type + "/"; }
    /// Compares etcd's list with the known servers and reports the changes. Returns the revision of the list.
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
    std::string lease;                    // etcd's id for the registration; empty while not registered
    std::map<std::string, Server> known;  // the servers found so far, by their key in etcd
    bool isLost = false;
    Engine::CancelSource left;
};

}  // namespace NQuenza
