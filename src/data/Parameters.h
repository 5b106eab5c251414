#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Stratolance {

/// Named values whose meaning depends on the object that they belong to.
struct Parameters : Engine::OrderedMap<std::string, Engine::Json> {
    /// Returns a number, which may also be written as text. Returns the fallback if the parameter is missing, or if it
    /// isn't a number, which is logged.
    double GetNumber(std::string_view name, double fallback) const;
};

double ToNumber(const Engine::Json& value, std::string_view name, double fallback);

}  // namespace Stratolance
