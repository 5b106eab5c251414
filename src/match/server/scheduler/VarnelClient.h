#pragma once

#include <optional>

#include "match/server/requests/RequestQueue.h"
#include "match/server/scheduler/VarnelLibrary.h"

namespace Stratolance::Match {

/// Client of the room scheduler. Uses the scheduler's own library if this machine has it. Otherwise every message
/// contains the room's complete state, PUT as JSON to /rooms, so the next ping makes up for a lost message. If a
/// response contains "terminate": true, the room has to shut down.
class VarnelClient final : public Engine::Object {
public:
    using Status = VarnelLibrary::Status;

    struct Options {
        std::string apiEndpoint;
        std::string scheduler;  // name of the scheduler if the endpoint has several
        std::string roomId;     // if empty, an id is generated
        bool autoPing = true;
        float pingInterval = 30;      // seconds
        std::string metadata = "{}";  // see SetMetadata
    };

    /// Registers the room with the scheduler. Does nothing if it is called again.
    void Initialize(Options options);
    /// Sets details for the scheduler's own use, as JSON. The next message contains them, unless the library sends it.
    void SetMetadata(std::string json) { options.metadata = std::move(json); }
    /// Logs an error if it returns false.
    bool IsInitialized() const;
    void Ping();
    void UpdateStatus(Status status);
    /// True if the scheduler wants the room to shut down.
    bool Terminating() const { return hasLibrary ? VarnelLibrary::Terminating() : terminating; }

private:
    Engine::Task<> PingRegularly();
    void Send();
    void HandleAnswer(const Engine::WebResponse& response);

    void LogStart() const;
    void LogFailedStart() const;

    bool initialized = false, hasLibrary = false;
    Options options;
    std::optional<Status> status;
    enum { Starting, Failed, Started, Lost } progress = Starting;
    bool terminating = false;
    RequestQueue requests;
};

}  // namespace Stratolance::Match
