/*
 * Checks how a scene's lighting is switched between variants, by index, by seed or by a global
 * overwrite. The first test builds three skies by hand and applies them one after the other, so
 * each step starts from the state the last one left. The second loads a map and checks which sky
 * its seed picked.
 */
#include "match/render/map/SceneLightingVariants.h"

#include <gtest/gtest.h>

#include "match/render/map/MapScenery.h"
#include "match/render/map/Scenery.h"

using namespace Stratolance::Match;

TEST(SceneLightingVariants, ChangesAllLightsOfTheScene) {
    Engine::World world{{.content = "content"}};
    Engine::Entity& scene = Engine::Entity::Create("Scene");
    const auto sky = [](const char* name) { return Art::SkyRecipe::Preset(name); };
    auto& lighting = AddSkies(scene, {sky("day"), sky("sunset"), sky("night")}, 8);
    lighting.ApplySettings(0);
    const Engine::Color day = lighting.directionalLight->color, haze = Engine::Environment::Current().fogColor;
    auto& clouds = scene.Add<CloudVolume>();
    clouds.data = std::make_shared<CloudData>();
    lighting.cloudVolume = &clouds;
    // This is set after variant 0 was applied, so the clouds can get the 7 only when variant 1 is
    // applied later.
    lighting.variants[1].cloudLighting.lightDensity = 7;

    lighting.ApplySettings(3);
    // With three variants, 3 and -1 are both out of range. They are ignored, and the index stays
    // 0.
    lighting.ApplySettings(-1);
    EXPECT_EQ(lighting.CurrentIndex(), 0);
    // The new variant replaces changed settings, except for the fog's distances, which others control.
    Engine::Environment::Current().fogEnd = 1234;
    lighting.ApplySettings(2);
    // The sign of the seed doesn't matter: 7 % 3 = 1, whereas -7 % 3 would be -1 in C++.
    lighting.ApplyVariantOnRandomSeed(-7);
    EXPECT_EQ(lighting.CurrentIndex(), 1);
    EXPECT_NE(lighting.directionalLight->color, day);
    EXPECT_NE(Engine::Environment::Current().fogColor, haze);
    EXPECT_EQ(Engine::Environment::Current().fogEnd, 1234);
    for (int i = 0; i < 3; ++i) world.RunFrame(0);
    EXPECT_EQ(clouds.data->lighting.lightDensity, 7);

    *SceneLightingVariants::OverwriteIndex = 2;
    // The overwrite wins over the index passed here.
    lighting.ApplySettings(0);
    EXPECT_EQ(lighting.CurrentIndex(), 2);
}

TEST(MapScenery, ChoosesTheSkyByItsSeed) {
    Engine::World world{{.content = "content"}};
    *MapScenery::LightingSeed = 3;
    auto loading = world.GetScenes().Load("environments/Archipelago");
    while (!loading.Done()) world.RunFrame(0);
    loading.Result();
    const auto& lighting = *world.FindFirst<SceneLightingVariants>();
    EXPECT_EQ(lighting.variants.size(), 4u);
    // Seed 3 with four skies gives index 3. A negative index would become a huge size_t, for which
    // at() throws.
    EXPECT_GT(lighting.variants.at(size_t(lighting.CurrentIndex())).skybox.stars, 0)
        << "the fourth sky is the night sky";
}
