#pragma once

#include <functional>
#include <map>
#include <memory>
#include <source_location>
#include <string>

#include "engine/base/Json.h"
#include "platform/api/HarrowenPlatformOptions.h"
#include "platform/core/threading/PlatformThreading.h"

namespace Harrowen::Platform {

/// A logger ignores messages whose level is above its own.
enum class PlatformLogLevel { Suppress = -1, Fatal, Error, Warn, Info, Debug, Trace };

struct PlatformLoggerOptions {
    PlatformLogLevel LogLevel = PlatformLogLevel::Info;
    /// If true, writes the message and then the whole record as indented JSON. If false, writes only the record, on one
    /// line.
    bool EnableHumanReadableOutput = true;

    static PlatformLoggerOptions DefaultOptions(PlatformEnvironment environment);
};

using LogFields = std::map<std::string, Engine::Json>;

/// Identifies the game and the player in a log record. PlayerID is unset until the player is known.
struct LogIdentity {
    std::string ProjectID, BundleID, ProjectVersion;
    std::optional<std::string> PlayerID;
};

/// Writes structured records to the engine's log, with the message, the player and the source location. Each service
/// gets its own logger from Extend(). Copies share their settings. Any thread may log; records are written on the main
/// thread.
class PlatformLogger {
public:
    PlatformLogger(PlatformThreading threading, PlatformLoggerOptions options, std::function<LogIdentity()> identity);

    /// Returns a logger that adds a prefix, such as "[CloudSave]", to its messages, after the prefixes of this one. The
    /// fields are added to all of its records.
    PlatformLogger Extend(std::string_view prefix, const LogFields& fields = {}) const;
    /// Adds a field to the records of this logger and of all loggers that share its settings. It replaces other fields
    /// of the same name.
    void SetGlobalField(const std::string& key, Engine::Json value) const;
    PlatformLogLevel LogLevel() const;

    using Place = std::source_location;
    void LogTrace(std::string_view message, const LogFields& fields = {}, Place place = Place::current()) const {
        Log(PlatformLogLevel::Trace, nullptr, message, fields, place);
    }
    void LogDebug(std::string_view message, const LogFields& fields = {}, Place place = Place::current()) const {
        Log(PlatformLogLevel::Debug, nullptr, message, fields, place);
    }
    void LogInfo(std::string_view message, const LogFields& fields = {}, Place place = Place::current()) const {
        Log(PlatformLogLevel::Info, nullptr, message, fields, place);
    }
    void LogWarning(std::string_view message, const LogFields& fields = {}, Place place = Place::current()) const {
        Log(PlatformLogLevel::Warn, nullptr, message, fields, place);
    }
    void LogError(std::string_view message, const LogFields& fields = {}, Place place = Place::current()) const {
        Log(PlatformLogLevel::Error, nullptr, message, fields, place);
    }
    void LogError(std::exception_ptr exception, std::string_view message, const LogFields& fields = {},
                  Place place = Place::current()) const {
        Log(PlatformLogLevel::Error, exception, message, fields, place);
    }
    void LogFatal(std::exception_ptr exception, std::string_view message, const LogFields& fields = {},
                  Place place = Place::current()) const {
        Log(PlatformLogLevel::Fatal, exception, message, fields, place);
    }

private:
    struct Root;
    void Log(PlatformLogLevel level, const std::exception_ptr& exception, std::string_view message,
             const LogFields& callFields, const Place& place) const;

    std::shared_ptr<Root> root;
    std::string prefixes;  // each followed by a space
    LogFields fields;
};

/// Returns an id of this run of the program. It stays the same when the game restarts inside the program.
const std::string& LogSessionID();

}  // namespace Harrowen::Platform
