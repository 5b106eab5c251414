#pragma once

#include "engine/base/Json.h"
#include "engine/base/Uuid.h"

namespace Dravo {

enum class LogVerbosity { ERROR, EXCEPTION, WARNING, INFO };

// Records in the format of the log server. If the server receives a record twice, it recognizes this by the id. Times
// are Unix times in seconds.

struct SessionInfo {
    std::string id = Engine::NewUuid();
    void Describe(Engine::Fields& f) { f("id", id); }
};

struct LogEntry {
    LogVerbosity verbosity = LogVerbosity::INFO;
    std::vector<std::string> tags;
    std::string message, stackTrace;
    int64_t timestamp = 0;
    /// Starts at 1 in each session.
    int number = 0;
    void Describe(Engine::Fields& f);
};

struct DevLog {
    std::string id = Engine::NewUuid(), sessionId;
    LogEntry log;
    void Describe(Engine::Fields& f) { f("id", id)("sessionId", sessionId)("log", log); }
};

/// The device on which the session runs.
struct LoggedDevice {
    std::string uniqueId, model, name, operatingSystem, operatingSystemFamily;
    static LoggedDevice This();
    void Describe(Engine::Fields& f);
};

struct InitializeSessionLog {
    std::string id = Engine::NewUuid();
    SessionInfo sessionInfo;
    LoggedDevice deviceInfo;
    int64_t timestamp = 0;
    std::string libVersion = "0.1.1";
    void Describe(Engine::Fields& f);
};

struct EndSessionLog {
    std::string id = Engine::NewUuid();
    SessionInfo sessionInfo;
    int64_t timeStamp = 0;
    void Describe(Engine::Fields& f) { f("id", id)("sessionInfo", sessionInfo)("timeStamp", timeStamp); }
};

/// Writes records to the engine's log.
struct ConsoleDebugLogSender {
    static void Log(const DevLog& record);
    static void LogInitial(const InitializeSessionLog& record);
    static void LogDispose(const EndSessionLog& record);
};

}  // namespace Dravo
