#pragma once

#include <map>
#include <memory>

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

    /// Fails when nobody serves the subject, when the answer is an error and when none comes in time.
    Engine::Task<std::string> Call(const std::string& subject, const std::string& route, std::string_view bytes);
    void Serve(const std::string& subject, CallHandler handler);
    /// Hands over what has arrived.
    void Poll();

    /// It has given up connecting again.
    bool Closed() const;
    /// The longest message in bytes.
    int64_t MaxPayload() const;

private:
    struct Connection;
    struct WaitingCall {
        Engine::TaskSource<std::string> answer;
        double deadline;
    };

    void HandleAnswers();
    void EndLateCalls();
    void TakeCalls();
    static Engine::Task<> Answer(std::shared_ptr<Connection> connection, CallHandler handler, std::string replyTo,
                                 std::string route, std::string bytes);

    NatsConfig config;
    std::shared_ptr<Connection> connection;
    CallHandler handler;
    std::map<uint64_t, WaitingCall> waiting;  // by number, which is also the order of their deadlines
    uint64_t calls = 0;
};

}  // namespace NQuenza
