#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace Stratolance {

/// Values by name whose meaning depends on what they belong to.
struct Parameters : Engine::OrderedMap<std::string, Engine::Json> {
    /// Also one written as text. The fallback, when there is no such parameter or, with a log line, when it is no
    /// number.
    double GetNumber(std::string_view name, double fallback) const;
};

double ToNumber(const Engine::Json& value, std::string_view name, double fallback);

}  // namespace Stratolance
