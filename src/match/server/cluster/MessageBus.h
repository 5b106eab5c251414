#pragma once

#include <memory>
#include <vector>

#include "match/server/cluster/ClusterRecords.h"

namespace NQuenza {

/// Calls between servers through a NATS server. Belongs to one thread, on which everything happens inside Poll.
class MessageBus {
public:
    /// Connects, on any thread; throws when that fails.
    explicit MessageBus(const NatsConfig& config);
    /// What was sent still leaves.
    ~MessageBus();
    MessageBus(const MessageBus&) = delete;
    MessageBus& operator=(const MessageBus&) = delete;

    /// Fails when nobody serves the subject, when the answer is an error and when none comes in time. While the
    /// connection is away the call waits for it. The match that it is about, if any, is told beside it.
    Engine::Task<std::string> Call(const std::string& subject, const std::string& route, std::string_view bytes,
                                   const std::string& matchId = {});
    void Serve(const std::string& subject, CallHandler handler);
    /// Hands over what has arrived.
    void Poll();

    bool Connected() const;
    /// It has given up connecting again.
    bool Closed() const;
    /// The longest message in bytes.
    int64_t MaxPayload() const;

private:
    struct Connection;
    struct WaitingCall;

    void Send(WaitingCall& call);
    /// Whether something has come of it.
    bool Finish(WaitingCall& call);
    void TakeCalls();
    static Engine::Task<> Answer(std::shared_ptr<Connection> connection, CallHandler handler, std::string replyTo,
                                 std::string route, std::string bytes);

    NatsConfig config;
    std::shared_ptr<Connection> connection;
    CallHandler handler;
    std::vector<std::unique_ptr<WaitingCall>> waiting;
};

}  // namespace NQuenza
