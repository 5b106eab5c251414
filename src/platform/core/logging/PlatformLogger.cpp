#include "platform/core/logging/PlatformLogger.h"

#include "engine/base/Text.h"
#include "engine/base/TypeName.h"
#include "engine/base/Uuid.h"

namespace Harrowen::Platform {
namespace {

/// Returns a text such as "2024-05-01T10:00:00.5Z", without trailing zeros in the fraction.
std::string LogTimestamp(Engine::DateTime time) {
    std::string text = time.ToString("s");
    if (int64_t fraction = time.Ticks() % Engine::TimeSpan::TicksPerSecond) {
        std::string digits = std::to_string(fraction + Engine::TimeSpan::TicksPerSecond).substr(1);
        text += "." + digits.substr(0, digits.find_last_not_of('0') + 1);
    }
    return text + "Z";
}

/// Returns the name of a function without its namespaces, types and parameters. For a lambda, returns the name of the
/// function that contains it.
std::string FunctionName(const std::source_location& place) {
    std::string name = Engine::Replace(place.function_name(), "(anonymous namespace)::", "");
    name.resize(std::min(name.size(), name.find('(')));
    return name.substr(name.find_last_of(": ") + 1);
}

Engine::Json LogErrorMessage(const std::exception_ptr& exception) {
    if (!exception) return nullptr;
    try {
        std::rethrow_exception(exception);
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return Engine::CurrentExceptionText();
    }
}

Engine::LogLevel EngineLevel(PlatformLogLevel level) {
    if (level <= PlatformLogLevel::Error) return Engine::LogLevel::Error;
    return level == PlatformLogLevel::Warn ? Engine::LogLevel::Warning : Engine::LogLevel::Info;
}

}  // namespace

struct PlatformLogger::Root {
    PlatformThreading threading;
    PlatformLoggerOptions options;
    std::function<LogIdentity()> identity;
    std::mutex lock;
    LogFields globalFields;
};

const std::string& LogSessionID() {
    static const std::string id = Engine::NewUuid();
    return id;
}

PlatformLoggerOptions PlatformLoggerOptions::DefaultOptions(PlatformEnvironment environment) {
    switch (environment) {
        case PlatformEnvironment::Sandbox:
        case PlatformEnvironment::Development:
            return {PlatformLogLevel::Debug};
        case PlatformEnvironment::Alpha:
        case PlatformEnvironment::Production:
            return {PlatformLogLevel::Warn};
        default:
            return {PlatformLogLevel::Info};
    }
}

PlatformLogger::PlatformLogger(PlatformThreading threading, PlatformLoggerOptions options,
                               std::function<LogIdentity()> identity)
    : root(new Root{threading, options, std::move(identity), {}, {}}) {}

PlatformLogger PlatformLogger::Extend(std::string_view prefix, const LogFields& added) const {
    PlatformLogger extended = *this;
    if (!prefix.empty()) extended.prefixes.append(prefix).append(" ");
    for (const auto& [key, value] : added) extended.fields[key] = value;
    return extended;
}

void PlatformLogger::SetGlobalField(const std::string& key, Engine::Json value) const {
    std::lock_guard guard(root->lock);
    root->globalFields[key] = std::move(value);
}

PlatformLogLevel PlatformLogger::LogLevel() const {
    return root->options.LogLevel;
}

void PlatformLogger::Log(PlatformLogLevel level, const std::exception_ptr& exception, std::string_view message,
                         const LogFields& callFields, const Place& place) const {
    if (level > root->options.LogLevel) return;
    LogFields all = callFields;
    all.insert(fields.begin(), fields.end());
    {
        std::lock_guard guard(root->lock);
        for (const auto& [key, value] : root->globalFields) all[key] = value;
    }
    auto write = [root = root, level, exception, text = prefixes + std::string(message), all = std::move(all), place] {
        LogIdentity identity = root->identity();
        Engine::Json record;
        record["ProjectID"] = identity.ProjectID;
        record["BundleID"] = identity.BundleID;
        record["ProjectVersion"] = identity.ProjectVersion;
        record["PlayerID"] = identity.PlayerID ? Engine::Json(*identity.PlayerID) : Engine::Json();
        record["SessionID"] = LogSessionID();
        record["ClientTimestamp"] = LogTimestamp(Engine::World::Current().Time().UtcNow());
        record["Level"] = int(level);
        record["Filename"] = place.file_name();
        record["LineNumber"] = place.line();
        record["FunctionName"] = FunctionName(place);
        record["Metadata"] = Engine::Json::object();
        for (const auto& [key, value] : all) record["Metadata"][key] = value;
        record["ErrorMessage"] = LogErrorMessage(exception);
        record["StackTrace"] = nullptr;
        record["Message"] = text;
        Engine::Log(EngineLevel(level), root->options.EnableHumanReadableOutput
                                            ? text + "\n" + Engine::IndentedJsonText(record)
                                            : Engine::JsonText(record));
    };
    root->threading.Dispatch(std::move(write));
}

}  // namespace Harrowen::Platform
