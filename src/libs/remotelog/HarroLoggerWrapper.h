#pragma once

#include "libs/logging/Logger.h"
#include "libs/remotelog/HarroLogger.h"

namespace Dravo {

/// Adapts the remote log to the logging interface of the game. Fields become tags.
class HarroLoggerWrapper final : public Harrowen::Logging::ILogger {
public:
    explicit HarroLoggerWrapper(HLogger logger) : logger(std::move(logger)) {}

    std::shared_ptr<ILogger> WithFields(const Engine::Json& fields) override;

protected:
    void Write(Harrowen::Logging::LogLevel level, const std::string& message, const std::string& exception) override;

private:
    const HLogger logger;
};

}  // namespace Dravo
