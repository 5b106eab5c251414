#include "match/hud/radar/MapTextures.h"

#include <gtest/gtest.h>

#include <cmath>

#include "art/Pictures.h"
#include "core/utilities/EnvSceneUtils.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "engine/ui/MakeView.h"
#include "match/hud/radar/RadarPin.h"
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

/// Players with red-green blindness see the radar's red marks and the land in the same hue, so only the brightness
/// tells them apart.
TEST(MapTextures, EnemiesAreBrighterThanTheLandForColourBlindPlayers) {
    const Arena arena;
    Engine::Entity& enemy = Engine::Entity::Create("Enemy");
    enemy.Add<TeamComponent>().team = Team::TeamId2;
    RadarPin& pin = Engine::MakeView<RadarPin>();
    pin.Setup(Team::TeamId1, enemy.Add<RadarEntity>(), 1);
    const Engine::Color mark = pin.Owner().GetInChildren<Engine::Image>(true)->GetColor();
    for (auto& [map, environment] : arena.configs.EnvironmentData().LocalMaps()) {
        const Engine::Picture picture = Art::DrawPicture("MapTexture_" + map, 64);
        for (const float red : {0.11f, 0.29f}) {  // what the two kinds of blindness leave of red's share in brightness
            const auto brightness = [&](Engine::Color color) {
                const auto light = [](float channel) { return std::pow(channel, 2.2f); };
                return 0.05f + 0.93f * Engine::Lerp(light(color.g), light(color.r), red) + 0.07f * light(color.b);
            };
            float land = 0;
            for (const uint32_t pixel : picture.pixels) land += brightness(Engine::UnpackColor(pixel));
            land /= float(picture.pixels.size());
            EXPECT_GT(brightness(mark) / land, 1.6f) << map << " " << red;
        }
    }
}

}  // namespace Stratolance::Match
