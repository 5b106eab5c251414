#pragma once

#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"

namespace Stratolance::RandomUtils {

/// Draws a key; those with a larger weight come more often. None, with a log line, when no weight is positive.
std::optional<std::string> GetRandomKeyFromDictionary(const Engine::OrderedMap<std::string, int>& weights);

}  // namespace Stratolance::RandomUtils
