/*
 * Filters and formats messages before they reach a logger's Write, and keeps one installed logger
 * per world. Threads without a world get a new logger for each call, so a level set on it has no
 * effect on later calls.
 */
#include "libs/logging/Logger.h"

#include "engine/base/TypeName.h"
#include "engine/world/World.h"
#include "libs/logging/EngineLogger.h"
#include "libs/logging/Sanitizer.h"

namespace Harrowen::Logging {

void ILogger::Log(LogLevel messageLevel, const std::exception* error, std::string_view message,
                  std::initializer_list<Engine::FormatValue> arguments) {
    if (messageLevel < level) return;
    // Sanitizing comes first, so that the format string asks for no more arguments than there are.
    std::string text = Engine::FormatList(Sanitizer::Sanitize(message, arguments.size()), arguments);
    Write(messageLevel, text, error ? Engine::ExceptionText(*error) : std::string());
}

namespace {
struct Installed {
    // NullLogger has to be owned by a shared_ptr, because its WithFields calls shared_from_this.
    std::shared_ptr<ILogger> logger = std::make_shared<NullLogger>();
};
const Engine::WorldLocal<Installed> installed;
}  // namespace

std::shared_ptr<ILogger> Logger::GetLogger() {
    if (Engine::World* world = Engine::World::CurrentOrNull()) return installed.Get(*world).logger;
    // This thread doesn't belong to a world. Its errors are still written to the engine's log.
    auto logger = std::make_shared<EngineLogger>();
    logger->SetLogLevel(LogLevel::Error);
    return logger;
}

void Logger::SetLogger(std::shared_ptr<ILogger> value) {
    installed->logger = std::move(value);
}

}  // namespace Harrowen::Logging
