#pragma once

#include <array>
#include <string>

#include "engine/world/World.h"

namespace Stratolance::EnvSceneUtils {

/// Returns the key of a random map on which matches are played.
inline std::string GetRandomMapKey() {
    constexpr std::array Maps{"archipelago", "desert", "volcano"};
    return Maps[size_t(Engine::World::Current().Randoms().Range(0, int(Maps.size())))];
}

/// Returns the name of the picture that the radar shows for a map.
inline std::string GetMapTextureKey(const std::string& gamemodeKey, const std::string& environmentKey) {
    return "MapTexture_" + environmentKey + "_" + gamemodeKey;
}

}  // namespace Stratolance::EnvSceneUtils
