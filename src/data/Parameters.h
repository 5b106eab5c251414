#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Stratolance {

/// Named values. Their meaning depends on the object that contains them.
struct Parameters : Engine::OrderedMap<std::string, Engine::Json> {
    /// Returns a number, which may also be written as text. Returns the fallback if the parameter is missing or isn't a
    /// number. The latter is logged as an error.
    double GetNumber(std::string_view name, double fallback) const;
};

double ToNumber(const Engine::Json& value, std::string_view name, double fallback);

}  // namespace Stratolance
