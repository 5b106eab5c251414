#pragma once

#include <array>
#include <string>

#include "engine/world/World.h"

/// The maps that matches are flown over, by key.
namespace Stratolance::EnvSceneUtils {

inline std::string GetRandomMapKey() {
    constexpr std::array Maps{"archipelago", "desert", "volcano"};
    return Maps[size_t(Engine::World::Current().Randoms().Range(0, int(Maps.size())))];
}

/// The picture of a map from above, for the radar.
inline std::string GetMapTextureKey(const std::string& gamemodeKey, const std::string& environmentKey) {
    return "MapTexture_" + environmentKey + "_" + gamemodeKey;
}

}  // namespace Stratolance::EnvSceneUtils
