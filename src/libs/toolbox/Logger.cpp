/*
 * Stores the replaceable function and sends texts of all three levels through one helper, which
 * applies it before logging.
 */
#include "libs/toolbox/Logger.h"

#include "engine/world/World.h"

namespace Dravo::Toolbox {
namespace {
const Engine::WorldLocal<Logger::Modifier> modifier;

void Write(Engine::LogLevel level, const std::string& data) {
    // Without a modifier the function is empty and calling it would throw, so the text is passed
    // on unchanged.
    Engine::Log(level, *modifier ? (*modifier)(data) : data);
}
}  // namespace

void Logger::SetLogModifier(Modifier value) {
    *modifier = std::move(value);
}
void Logger::Log(const std::string& data) {
    Write(Engine::LogLevel::Info, data);
}
void Logger::LogWarning(const std::string& data) {
    Write(Engine::LogLevel::Warning, data);
}
void Logger::LogError(const std::string& data) {
    Write(Engine::LogLevel::Error, data);
}

}  // namespace Dravo::Toolbox
