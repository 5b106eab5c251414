/*
 * Shuffles a copy of the tips and hands them out in turn. Until Initialize has run, GetNextTip
 * returns an empty string.
 */
#include "data/game/TipsCollection.h"

#include "engine/world/World.h"
#include "libs/logging/Logger.h"

namespace Stratolance {

void TipsCollection::Initialize() {
    if (tips.empty()) Logger::LogError("There are no tips for loading screens");
    current = 0;
    randomizedTips = tips;
    Engine::World::Current().Randoms().Shuffle(randomizedTips);
}

std::string TipsCollection::GetNextTip() {
    if (randomizedTips.empty()) return {};
    // Wraps before use: with 3 tips, position 3 becomes 0. The order isn't shuffled again.
    current %= randomizedTips.size();
    return randomizedTips[current++];
}

void TipsCollection::Describe(Engine::Fields& fields) {
    fields("tips", tips);
}

}  // namespace Stratolance
