/*
 * Builds one log entry from the message, the optional exception text and the fields, and maps the
 * six levels to the engine's three. The fields are serialized once per logger, not per message.
 */
#include "libs/logging/EngineLogger.h"

#include "engine/base/Log.h"

namespace Harrowen::Logging {
namespace {
Engine::LogLevel Severity(LogLevel level) {
    if (level >= LogLevel::Error) return Engine::LogLevel::Error;
    return level == LogLevel::Warning ? Engine::LogLevel::Warning : Engine::LogLevel::Info;
}
}  // namespace

// `fields` is declared first and so is initialized first. The JSON text is made from it, not from
// the moved-from argument.
EngineLogger::EngineLogger(Engine::Json given) : fields(std::move(given)), serializedFields(Engine::JsonText(fields)) {}

std::shared_ptr<ILogger> EngineLogger::WithFields(const Engine::Json& more) {
    Engine::Json all = fields;
    all.update(more);
    return std::make_shared<EngineLogger>(std::move(all));
}

void EngineLogger::Write(LogLevel level, const std::string& message, const std::string& exception) {
    std::string end = exception.empty() ? "\n Fields: " : ". Exception: " + exception + "\n Fields ";
    Engine::Log(Severity(level), message + end + serializedFields);
}

}  // namespace Harrowen::Logging
