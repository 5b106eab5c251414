#pragma once

#include <memory>
#include <stdexcept>

#include "match/server/cluster/ClusterRecords.h"
#include "protocol/Message.h"

namespace NQuenza {

class MessageBus;
class ServiceDiscovery;

/// This server's membership in the cluster. The owner calls Poll every frame.
class QuenzaCluster {
public:
    QuenzaCluster();
    ~QuenzaCluster();
    QuenzaCluster(const QuenzaCluster&) = delete;
    QuenzaCluster& operator=(const QuenzaCluster&) = delete;

    /// Joins the cluster. The task fails with "Initialization failed" if that isn't possible. Before it completes, the
    /// listener is called for each server that is already there. Without a log file, messages go to the game's log.
    Engine::Task<> Initialize(NatsConfig natsConfig, SDConfig sdConfig, Server server, NativeLogLevel logLevel,
                              ServiceDiscoveryListener listener, std::string logFile = {});
    /// Sets the handler of calls to this server. Without one, callers get an error.
    void Serve(CallHandler handler) { callHandler = std::move(handler); }

    /// Sends every call to this handler instead of the cluster.
    void CallLocally(CallHandler handler) { localHandler = std::move(handler); }

    /// Calls another server and completes with its reply. Fails if no reply comes within requestTimeoutMs, or if the
    /// reply is an error.
    template <std::derived_from<Protocol::Message> Reply>
    Engine::Task<Reply> Rpc(std::string serverId, Route route, const Protocol::Message& message,
                            std::string matchId = {}) {
        std::string bytes = co_await Call(serverId, route, Protocol::Encode(message), matchId);
        auto reply = Protocol::Decode<Reply>(bytes);
        if (!reply) throw std::runtime_error("The reply to " + route.ToString() + " can't be read");
        co_return std::move(*reply);
    }

    /// False if calls can't be sent at the moment.
    bool Connected() const;

    void Poll();
    void Terminate();

private:
    Engine::Task<std::string> Call(const std::string& serverId, const Route& route, const std::string& bytes,
                                   const std::string& matchId);
    void LogConnection();
    Engine::Task<> Connect(std::shared_ptr<ServiceDiscovery> membership);
    Engine::Task<> Reconnect(std::shared_ptr<ServiceDiscovery> membership);

    NatsConfig nats;
    Server self;
    Engine::TimeSpan retryDelay;
    ClusterLog log;
    std::string lastProblem;    // last error while joining; avoids logging it again
    bool wasConnected = false;  // connection state that was logged last
    CallHandler callHandler, localHandler;
    std::shared_ptr<MessageBus> bus;              // null while disconnected
    std::shared_ptr<ServiceDiscovery> discovery;  // null before Initialize and after Terminate
};

}  // namespace NQuenza
