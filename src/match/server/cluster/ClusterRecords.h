#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>

#include "engine/base/Json.h"
#include "engine/world/Task.h"

/// The cluster in which game servers of all kinds find and call each other.
namespace NQuenza {

/// Settings of the message bus. Times are in milliseconds.
struct NatsConfig {
    std::string endpoint;
    int64_t connectionTimeoutMs = 1000;
    int32_t requestTimeoutMs = 5000;
    int32_t serverShutdownDeadlineMs = 10000;
    int32_t serverMaxNumberOfRpcs = INT32_MAX;  // maximum number of calls handled at the same time
    int32_t maxReconnectionAttempts = 30;
    int32_t maxPendingMessages = 100;
    int32_t reconnectBufSize = 8 << 20;
    int64_t reconnectWaitInMs = 100;
    int64_t reconnectJitterInMs = 50;
    int64_t pingIntervalInMs = 1000;
    int32_t maxPingsOut = 2;
};

/// Settings for finding the other servers.
struct SDConfig {
    std::string endpoints;  // addresses of etcd, separated by commas
    std::string etcdPrefix;
    std::string serverTypeFiltersStr;  // types of servers to look for, as a JSON list
    int32_t heartbeatTTLSec = 30;      // a server without a heartbeat for this long is removed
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
    int32_t frontend = 0;  // 1 if players connect to this server

    void Describe(Engine::Fields& fields) {
        fields("id", id)("type", type)("metadata", metadata)("hostname", hostname)("frontend", frontend);
    }
};

/// The address of a method: type of server, service and method.
struct Route {
    std::string svType, service, method;

    std::string ToString() const { return svType + "." + service + "." + method; }
};

enum class NativeLogLevel { Debug, Info, Warn, Error, Critical };
using ClusterLog = std::function<void(NativeLogLevel level, const std::string& text)>;

enum class ServiceDiscoveryAction { ServerAdded, ServerRemoved };
using ServiceDiscoveryListener = std::function<void(ServiceDiscoveryAction action, const Server& server)>;

/// The call certainly didn't reach the other server, so it is safe to repeat it.
class NotDelivered : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The called server has left the cluster. Another server may still take the call.
class ServerGone : public NotDelivered {
public:
    using NotDelivered::NotDelivered;
};

/// The call may or may not have reached the other server.
class NotAnswered : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The other server received the call and answered with an error.
class NotDone : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Answers calls: takes the route's text and the encoded message, returns the encoded reply. If it throws, the caller
/// receives the exception's text.
using CallHandler = std::function<Engine::Task<std::string>(std::string route, std::string bytes)>;

}  // namespace NQuenza
