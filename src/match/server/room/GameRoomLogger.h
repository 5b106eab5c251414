#pragma once

#include "libs/logging/Logger.h"

namespace Stratolance::Match {

/// Writes each message as one line to the match server's standard output.
class GameRoomLogger : public Harrowen::Logging::ILogger {
public:
    /// Ignores the fields.
    std::shared_ptr<ILogger> WithFields(const Engine::Json& fields) override;

protected:
    void Write(Harrowen::Logging::LogLevel level, const std::string& message, const std::string& exception) override;
};

}  // namespace Stratolance::Match
