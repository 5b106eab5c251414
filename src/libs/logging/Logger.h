#pragma once

#include <exception>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Json.h"

namespace Harrowen::Logging {

enum class LogLevel { Verbose, Debug, Information, Warning, Error, Fatal };

/// Writes log messages with named placeholders, such as "Player {id} failed: {reason}". The arguments replace the
/// placeholders in order, whatever their names are. Braces without an argument are written unchanged, so outside text
/// can't cause errors.
class ILogger {
public:
    virtual ~ILogger() = default;

    LogLevel Level() const { return level; }
    /// Messages below this level are dropped.
    virtual void SetLogLevel(LogLevel value) { level = value; }
    /// Returns a new logger that adds these fields to its messages. Its level is Verbose.
    virtual std::shared_ptr<ILogger> WithFields(const Engine::Json& fields) = 0;

    template <class... Args>
    void LogVerbose(std::string_view message, const Args&... arguments) {
        Log(LogLevel::Verbose, nullptr, message, {Engine::FormatValue(arguments)...});
    }
    template <class... Args>
    void LogDebug(std::string_view message, const Args&... arguments) {
        Log(LogLevel::Debug, nullptr, message, {Engine::FormatValue(arguments)...});
    }
    template <class... Args>
    void LogInfo(std::string_view message, const Args&... arguments) {
        Log(LogLevel::Information, nullptr, message, {Engine::FormatValue(arguments)...});
    }
    template <class... Args>
    void LogWarning(std::string_view message, const Args&... arguments) {
        Log(LogLevel::Warning, nullptr, message, {Engine::FormatValue(arguments)...});
    }
    template <class... Args>
    void LogError(std::string_view message, const Args&... arguments) {
        Log(LogLevel::Error, nullptr, message, {Engine::FormatValue(arguments)...});
    }
    template <class... Args>
    void LogError(const std::exception& error, std::string_view message, const Args&... arguments) {
        Log(LogLevel::Error, &error, message, {Engine::FormatValue(arguments)...});
    }
    template <class... Args>
    void LogFatal(std::string_view message, const Args&... arguments) {
        Log(LogLevel::Fatal, nullptr, message, {Engine::FormatValue(arguments)...});
    }
    void Log(LogLevel level, const std::exception* error, std::string_view message,
             std::initializer_list<Engine::FormatValue> arguments);

protected:
    /// Writes the finished message. `exception` is the text of the logged exception, or empty. Can be called on any
    /// thread.
    virtual void Write(LogLevel level, const std::string& message, const std::string& exception) = 0;

private:
    LogLevel level = LogLevel::Verbose;
};

/// Drops all messages.
class NullLogger : public ILogger, public std::enable_shared_from_this<NullLogger> {
public:
    std::shared_ptr<ILogger> WithFields(const Engine::Json&) override { return shared_from_this(); }

protected:
    void Write(LogLevel, const std::string&, const std::string&) override {}
};

/// Logs messages of game code. Each world has its own logger. Until one is set, messages are dropped.
class Logger {
public:
    static std::shared_ptr<ILogger> GetLogger();
    static void SetLogger(std::shared_ptr<ILogger> value);

    static void SetLogLevel(LogLevel value) { GetLogger()->SetLogLevel(value); }
    static std::shared_ptr<ILogger> WithFields(const Engine::Json& fields) { return GetLogger()->WithFields(fields); }
    template <class... Args>
    static void LogError(std::string_view message, const Args&... arguments) {
        GetLogger()->LogError(message, arguments...);
    }
    template <class... Args>
    static void LogError(const std::exception& error, std::string_view message, const Args&... arguments) {
        GetLogger()->LogError(error, message, arguments...);
    }
    template <class... Args>
    static void LogFatal(std::string_view message, const Args&... arguments) {
        GetLogger()->LogFatal(message, arguments...);
    }
};

}  // namespace Harrowen::Logging

namespace Stratolance {
using Harrowen::Logging::ILogger;
using Harrowen::Logging::Logger;
}  // namespace Stratolance
