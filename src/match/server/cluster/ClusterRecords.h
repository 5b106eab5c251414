#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>

#include "engine/base/Json.h"
#include "engine/world/Task.h"

/// The cluster in which game servers of all kinds find and call each other.
namespace NQuenza {

/// How to use the message bus. Times are milliseconds.
struct NatsConfig {
    std::string endpoint;
    int64_t connectionTimeoutMs = 1000;
    int32_t requestTimeoutMs = 5000;
    int32_t serverShutdownDeadlineMs = 10000;
    int32_t serverMaxNumberOfRpcs = INT32_MAX;  // served at once
    int32_t maxReconnectionAttempts = 30;
    int32_t maxPendingMessages = 100;
    int32_t reconnectBufSize = 8 << 20;
    int64_t reconnectWaitInMs = 100;
    int64_t reconnectJitterInMs = 50;
    int64_t pingIntervalInMs = 1000;
    int32_t maxPingsOut = 2;
};

/// How to find the other servers.
struct SDConfig {
    std::string endpoints;  // of etcd, separated by commas
    std::string etcdPrefix;
    std::string serverTypeFiltersStr;  // the types to look for, as a JSON list
    int32_t heartbeatTTLSec = 30;      // after which a server that is silent counts as gone
    bool logHeartbeat = false;
    bool logServerSync = false;
    bool logServerDetails = false;
    int32_t syncServersIntervalSec = 60;
    int32_t maxNumberOfRetries = 20;
    int32_t retryDelayMilliseconds = 500;
    int32_t initializationTimeoutSec = 10;
};

/// A member of the cluster.
struct Server {
    std::string id;
    std::string type;
    std::string metadata = "{}";  // JSON
    std::string hostname;
    int32_t frontend = 0;  // 1 when players connect to it

    void Describe(Engine::Fields& fields) {
        fields("id", id)("type", type)("metadata", metadata)("hostname", hostname)("frontend", frontend);
    }
};

/// What is called on a server.
struct Route {
    std::string svType, service, method;

    std::string ToString() const { return svType + "." + service + "." + method; }
};

enum class NativeLogLevel { Debug, Info, Warn, Error, Critical };
using ClusterLog = std::function<void(NativeLogLevel level, const std::string& text)>;

enum class ServiceDiscoveryAction { ServerAdded, ServerRemoved };
using ServiceDiscoveryListener = std::function<void(ServiceDiscoveryAction action, const Server& server)>;

/// A call certainly did not reach the other server, so it may be made again.
class NotDelivered : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Nobody serves under that name any more, though another server may.
class ServerGone : public NotDelivered {
public:
    using NotDelivered::NotDelivered;
};

/// The other server may have got the call or not.
class NotAnswered : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The other server has got the call, and says why it couldn't do what it was asked for.
class NotDone : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Answers calls: gets a route's text and the encoded message, returns the encoded reply. The caller is told what it
/// throws.
using CallHandler = std::function<Engine::Task<std::string>(std::string route, std::string bytes)>;

}  // namespace NQuenza
