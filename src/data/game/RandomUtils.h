#pragma once

#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"

namespace Stratolance::RandomUtils {

/// Picks a random key, with a probability proportional to its weight. Logs an error and returns nothing if no weight is
/// positive.
std::optional<std::string> GetRandomKeyFromDictionary(const Engine::OrderedMap<std::string, int>& weights);

}  // namespace Stratolance::RandomUtils
