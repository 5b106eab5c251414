/*
 * Converts loosely typed JSON values to numbers and gives the caller's fallback if that fails.
 */
#include "data/Parameters.h"

#include "libs/logging/Logger.h"

namespace Stratolance {

double ToNumber(const Engine::Json& value, std::string_view name, double fallback) {
    try {
        return Engine::FromJson<double>(value);
    } catch (const Engine::JsonError& error) {
        // Only a JsonError leads to the fallback; other exceptions reach the caller.
        Logger::LogError("Parameter {0} isn't a number: {1}", name, error.what());
        return fallback;
    }
}

double Parameters::GetNumber(std::string_view name, double fallback) const {
    const Engine::Json* value = Find(name);
    return value ? ToNumber(*value, name, fallback) : fallback;
}

}  // namespace Stratolance
