#pragma once

#include <memory>
#include <stdexcept>

#include "match/server/cluster/ClusterRecords.h"
#include "protocol/Message.h"

namespace NQuenza {

class MessageBus;
class ServiceDiscovery;

/// This server's membership in the cluster. Its owner polls it every frame.
class QuenzaCluster {
public:
    QuenzaCluster();
    ~QuenzaCluster();
    QuenzaCluster(const QuenzaCluster&) = delete;
    QuenzaCluster& operator=(const QuenzaCluster&) = delete;

    /// Joins the cluster; fails with "Initialization failed". The listener hears of the servers already there before
    /// it completes. Without a log file the lines go to the game's log.
    Engine::Task<> Initialize(NatsConfig natsConfig, SDConfig sdConfig, Server server, NativeLogLevel logLevel,
                              ServiceDiscoveryListener listener, std::string logFile = {});
    /// Answers the calls to this server; otherwise callers learn that it has no such route.
    void Serve(CallHandler handler) { callHandler = std::move(handler); }

    /// Without a cluster: every call goes to this handler.
    void CallLocally(CallHandler handler) { localHandler = std::move(handler); }

    /// The other server's reply. Fails when there is none within requestTimeoutMs, and with what that server says.
    template <std::derived_from<Protocol::Message> Reply>
    Engine::Task<Reply> Rpc(std::string serverId, Route route, const Protocol::Message& message,
                            std::string matchId = {}) {
        std::string bytes = co_await Call(serverId, route, Protocol::Encode(message), matchId);
        auto reply = Protocol::Decode<Reply>(bytes);
        if (!reply) throw std::runtime_error("The reply to " + route.ToString() + " can't be read");
        co_return std::move(*reply);
    }

    /// False while no call can leave.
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
    std::string lastProblem;    // of joining
    bool wasConnected = false;  // as the log says
    CallHandler callHandler, localHandler;
    std::shared_ptr<MessageBus> bus;              // null while there is no connection
    std::shared_ptr<ServiceDiscovery> discovery;  // null before Initialize and after Terminate
};

}  // namespace NQuenza
