#pragma once

#include "libs/logging/Logger.h"

namespace Harrowen::Logging {

/// Writes messages to the engine's log, followed by the logger's fields as JSON.
class EngineLogger : public ILogger {
public:
    EngineLogger() = default;
    explicit EngineLogger(Engine::Json fields);

    /// Replaces fields with the same name.
    std::shared_ptr<ILogger> WithFields(const Engine::Json& fields) override;

protected:
    void Write(LogLevel level, const std::string& message, const std::string& exception) override;

private:
    Engine::Json fields = Engine::Json::object();
    std::string serializedFields;
};

}  // namespace Harrowen::Logging
