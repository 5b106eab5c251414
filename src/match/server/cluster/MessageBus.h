#pragma once

#include <memory>
#include <vector>

#include "match/server/cluster/ClusterRecords.h"

namespace NQuenza {

/// Calls between servers through a NATS server. Use it on one thread only; all callbacks run inside Poll.
class MessageBus {
public:
    /// Connects to the NATS server and blocks meanwhile. Throws if that fails. Can be called on any thread.
    explicit MessageBus(const NatsConfig& config);
    /// Waits until everything has been sent, for at most serverShutdownDeadlineMs. Cancels unanswered calls.
    ~MessageBus();
    MessageBus(const MessageBus&) = delete;
    MessageBus& operator=(const MessageBus&) = delete;

    /// Calls the server that listens to the subject. Fails if there is none, if the answer is an error, or if no answer
    /// comes in time. If the connection is lost, the call is sent once it is restored. matchId is sent along if it
    /// isn't empty.
    Engine::Task<std::string> Call(const std::string& subject, const std::string& route, std::string_view bytes,
                                   const std::string& matchId = {});
    void Serve(const std::string& subject, CallHandler handler);
    /// Processes everything that has arrived. Call it every frame.
    void Poll();

    bool Connected() const;
    /// True if the connection is lost for good.
    bool Closed() const;
    /// Maximum length of a message in bytes.
    int64_t MaxPayload() const;

private:
    struct Connection;
    struct WaitingCall;

    void Send(WaitingCall& call);
    /// Sends the call if it is still unsent, and looks for an answer. Returns true if the call has succeeded or failed.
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
