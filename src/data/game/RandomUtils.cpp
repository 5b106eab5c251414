/*
 * Picks a random key from a map, with a probability proportional to its weight.
 */
#include "data/game/RandomUtils.h"

#include "engine/world/World.h"

namespace Stratolance::RandomUtils {

std::optional<std::string> GetRandomKeyFromDictionary(const Engine::OrderedMap<std::string, int>& weights) {
    int64_t total = 0;
    for (auto& [key, weight] : weights) total += weight;
    int64_t left = Engine::World::Current().Randoms().Range(0, Engine::Saturate<int>(double(total)));
    for (auto& [key, weight] : weights) {
        // With weights A = 2 and B = 3, a draw of 3 passes A, leaves 1 and selects B. A key with
        // weight 0 is never selected, as left doesn't fall below 0.
        if (left < weight) return key;
        left -= weight;
    }
    Engine::Log(Engine::LogLevel::Error, "Error during sort key from dict will return null");
    return std::nullopt;
}

}  // namespace Stratolance::RandomUtils
