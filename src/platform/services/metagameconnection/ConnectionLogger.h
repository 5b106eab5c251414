/*
 * Adapts PlatformLogger to the ILogger interface, so that code written for the logging library
 * ends up in the platform's log.
 */
#pragma once

#include "libs/logging/Logger.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Writes the lines of a connection to the platform's log.
class ConnectionLogger final : public Logging::ILogger {
public:
    explicit ConnectionLogger(PlatformLogger logger) : logger(std::move(logger)) {}

    // Returns a new logger and leaves this one unchanged, so the added fields appear only in lines
    // written through the new one.
    std::shared_ptr<ILogger> WithFields(const Engine::Json& fields) override {
        return std::make_shared<ConnectionLogger>(logger.Extend("", fields.get<LogFields>()));
    }

protected:
    void Write(Logging::LogLevel level, const std::string& message, const std::string& exception) override {
        const std::exception_ptr error =
            exception.empty() ? nullptr : std::make_exception_ptr(std::runtime_error(exception));
        // Levels above Error count as errors, too.
        if (level >= Logging::LogLevel::Error) return logger.LogError(error, message);
        if (level == Logging::LogLevel::Warning) return logger.LogWarning(message);
        // Levels that no earlier branch has taken, except Information, become debug lines.
        level == Logging::LogLevel::Information ? logger.LogInfo(message) : logger.LogDebug(message);
    }

private:
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform
