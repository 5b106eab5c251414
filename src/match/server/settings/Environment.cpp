/*
 * Turns environment variables into typed optional values. GetString does the reading, and the
 * other getters parse its text and return nothing if it doesn't fit. The field initializers of
 * Environment call most of them through Read, which then applies the default and notes the names
 * of invalid variables.
 */
#include "match/server/settings/Environment.h"

#include <cstdlib>

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"

namespace Stratolance::Networking::Core {
namespace {
// One instance for each world, so rooms in the same process can have different settings.
const Engine::WorldLocal<Environment> current;

template <class E>
std::optional<E> GetEnum(const char* variable) {
    auto text = Environment::GetString(variable);
    if (!text) return std::nullopt;
    // Tries the name first, then the number. A number counts only if an enumerator has that value,
    // so the cast can't produce an unnamed one.
    if (auto named = Engine::EnumFromName<E>(Engine::Trim(*text))) return named;
    auto number = Engine::ParseInteger(*text);
    if (!number || Engine::EnumName(E(*number)).empty()) return std::nullopt;
    return E(*number);
}
}  // namespace

Environment& Environment::Current() {
    return *current;
}

std::optional<std::string> Environment::GetString(const char* variable) {
    const char* value = std::getenv(variable);
    return value ? std::optional<std::string>(value) : std::nullopt;
}

std::optional<float> Environment::GetFloat(const char* variable) {
    auto number = Engine::ParseNumber(GetString(variable).value_or(""));
    return number ? std::optional(float(*number)) : std::nullopt;
}

std::optional<int32_t> Environment::GetInt(const char* variable) {
    return Engine::ParseInteger(GetString(variable).value_or(""));
}

std::optional<int32_t> Environment::GetPort(const char* variable) {
    auto number = GetInt(variable);
    // 0 and 65535 pass, but -1 and 65536 give nothing, so Read falls back to the default port.
    return number && *number >= 0 && *number <= UINT16_MAX ? number : std::nullopt;
}

std::optional<bool> Environment::GetBool(const char* variable) {
    // Spaces around the word don't matter, but "1" or "yes" gives nothing, not true.
    std::string text = Engine::Trim(GetString(variable).value_or(""));
    if (Engine::EqualIgnoringCase(text, "true")) return true;
    if (Engine::EqualIgnoringCase(text, "false")) return false;
    return std::nullopt;
}

std::optional<Engine::ThreadPriority> Environment::GetThreadPriority(const char* variable) {
    return GetEnum<Engine::ThreadPriority>(variable);
}

std::optional<Harrowen::Logging::LogLevel> Environment::GetLogLevel(const char* variable) {
    return GetEnum<Harrowen::Logging::LogLevel>(variable);
}

}  // namespace Stratolance::Networking::Core
