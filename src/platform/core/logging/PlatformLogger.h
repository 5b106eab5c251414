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

/// A logger passes what is at most its own level.
enum class PlatformLogLevel { Suppress = -1, Fatal, Error, Warn, Info, Debug, Trace };

struct PlatformLoggerOptions {
    PlatformLogLevel LogLevel = PlatformLogLevel::Info;
    /// The message comes first, then the whole record, indented; else the record alone, on one line.
    bool EnableHumanReadableOutput = true;

    static PlatformLoggerOptions DefaultOptions(PlatformEnvironment environment);
};

using LogFields = std::map<std::string, Engine::Json>;

/// Whose records they are, asked for each one. Absent ids are null.
struct LogIdentity {
    std::string ProjectID, BundleID, ProjectVersion;
    std::optional<std::string> PlayerID;
};

/// Writes records of the platform's services to the engine's log: the message with the prefixes of the services that it
/// went through, who plays, and where in the code it was. Each service takes its own by Extend. Copies write to the
/// same place. Any thread may log; records are written on the main thread.
class PlatformLogger {
public:
    PlatformLogger(PlatformThreading threading, PlatformLoggerOptions options, std::function<LogIdentity()> identity);

    /// A logger whose messages begin with the prefix, such as "[CloudSave]", after those of this one. Its fields go
    /// into all of its records.
    PlatformLogger Extend(std::string_view prefix, const LogFields& fields = {}) const;
    /// Goes into every record of all loggers of this root, before any other field of that name.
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
    std::string prefixes;  // each with a blank behind it
    LogFields fields;
};

/// Of this run of the program, also when the game starts anew within it.
const std::string& LogSessionID();

}  // namespace Harrowen::Platform
