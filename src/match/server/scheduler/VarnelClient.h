#pragma once

#include <optional>

#include "match/server/requests/RequestQueue.h"

namespace Stratolance::Match {

/// Speaks with the room scheduler. Everything it says is the room's whole state, PUT as JSON to /rooms, so
/// the next ping makes up for a message that was lost, also for the first. An answer with "terminate": true asks the
/// room to go.
class VarnelClient final : public Engine::Object {
public:
    enum class Status { Ready, Occupied, Terminating, Terminated };

    struct Options {
        std::string apiEndpoint;
        std::string scheduler;  // one of several on this endpoint; may be empty
        std::string roomId;     // empty: a new one
        bool autoPing = true;
        float pingInterval = 30;  // seconds
        /// Called once.
        std::function<void()> onTerminating;
        std::string metadata = "{}";  // see SetMetadata
    };

    /// Does nothing when called again.
    void Initialize(Options options);
    /// For the scheduler's own use, as JSON; the next message takes it along.
    void SetMetadata(std::string json) { options.metadata = std::move(json); }
    /// Complains in the log when it is not.
    bool IsInitialized() const;
    void Ping();
    void UpdateStatus(Status status);

private:
    Engine::Task<> PingRegularly();
    void Send();
    void HandleAnswer(const Engine::WebResponse& response);

    bool initialized = false;
    Options options;
    std::optional<Status> status;
    enum { Starting, Failed, Started, Lost } progress = Starting;
    bool terminating = false;
    RequestQueue requests;
};

}  // namespace Stratolance::Match
