#include "match/hud/radar/MapTextures.h"

#include <gtest/gtest.h>

#include "core/utilities/EnvSceneUtils.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "match/jets/Arena.h"

namespace Stratolance::Match {

/// Without its picture for the radar, a match can't begin.
TEST(MapTextures, ContainEveryMapForEveryGameMode) {
    const Arena arena;
    for (auto& [map, environment] : arena.configs.EnvironmentData().LocalMaps()) {
        for (auto& [mode, rules] : arena.configs.GamemodesData().RemoteConfig().modes) {
            const std::string key = EnvSceneUtils::GetMapTextureKey(mode, map);
            EXPECT_NO_THROW(MapTextures::Current().Get(key)) << "MapTextures.json lacks " << key;
        }
    }
}

}  // namespace Stratolance::Match
