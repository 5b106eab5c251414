/*
 * Checks the water's grids, waves, quality and levels of detail. The grids and waves are compared
 * with numbers worked out by hand and need no picture. The quality follows a global level that the
 * component picks up when a frame runs. The renderer returns draw calls like the terrain's, and a
 * comparison of pictures with and without the sea shows that they cover the view.
 */
#include <gtest/gtest.h>

#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/world/World.h"
#include "match/render/water/GeometryWaves.h"
#include "match/render/water/GridMesh.h"
#include "match/render/water/HarroWaterRenderer.h"
#include "match/render/water/WaterQuality.h"

using namespace Stratolance::Match;

TEST(GridMesh, SharesGridsOfTheSameSize) {
    Engine::World world;
    auto make = [](int segmentsX, int segmentsY, bool shares) {
        Engine::Entity& entity = Engine::Entity::Create("Water");
        auto& renderer = entity.Add<Engine::MeshRenderer>();
        auto& grid = entity.Add<GridMesh>();
        grid.numSegmentsX = segmentsX, grid.numSegmentsY = segmentsY;
        grid.useSharedMesh = shares;
        grid.UpdateMesh();
        return renderer.mesh;
    };
    const auto first = make(2, 1, false);
    ASSERT_EQ(first->vertices.size(), 6u);
    // 2 × 1 segments have 3 × 2 vertices, numbered row by row. Vertex 4 is the middle of the
    // second row, so its x is 0.
    EXPECT_EQ(first->vertices[4].position, (Engine::Vector3{0, 0, 5}));
    EXPECT_EQ(first->indices, (std::vector<uint32_t>{0, 3, 1, 1, 3, 4, 1, 4, 2, 2, 4, 5}));
    // A grid made without sharing is still used for later ones that ask for a shared mesh.
    EXPECT_EQ(make(2, 1, true), first);
    EXPECT_NE(make(2, 1, false), first);
    // Both sizes give 6 vertices, so their number alone must not decide which mesh is shared.
    EXPECT_NE(make(1, 2, true)->indices, first->indices) << "it has as many vertices, but they form another grid";
}

TEST(GeometryWaves, GetSmallerFromOneToTheNext) {
    Engine::World world;
    auto& waves = Engine::Entity::Create("Water").Add<GeometryWaves>();
    waves.startAmplitude = 2, waves.scaleFactorAmplitude = 0.5f, waves.scaleFactorFrequency = 3;
    waves.RandomizeDirections();
    waves.UpdateWaves();
    // x and y hold the direction, which must have length 1 whatever the random choice was.
    for (const Engine::Vector4& wave : waves.directions) EXPECT_NEAR(std::hypot(wave.x, wave.y), 1, 1e-5f);
    // z is the amplitude, scaled once for each wave before it: 2 × 0.5 × 0.5 = 0.5. The frequency
    // in w grows in the same way: 3 × 3 = 9.
    EXPECT_EQ(waves.directions[2].z, 0.5f);
    EXPECT_EQ(waves.directions[2].w, 9);
}

TEST(WaterQuality, FollowsTheQualityLevel) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 8, 8);
    Engine::Entity& entity = Engine::Entity::Create("Water");
    auto& renderer = entity.Add<Engine::MeshRenderer>();
    renderer.SetSharedMaterial(Engine::Material::Create("Water"));
    entity.Add<WaterQualityGraph>();
    // The limit lies between levels 5 and 6. Going upwards, the keyword must also be removed again
    // and not only set.
    for (auto [level, low] : {std::pair{0, true}, {5, true}, {6, false}, {8, false}}) {
        Engine::Quality::Current().SetLevel(level);
        world.RunFrame(0);
        EXPECT_EQ(renderer.SharedMaterial()->HasKeyword("_WATER_QUALITY_LOW"), low) << level;
    }
}

TEST(HarroWaterRenderer, GetsCoarserWithDistance) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 16, 16);
    Engine::Entity& eye = Engine::Entity::Create("Camera");
    eye.SetPlace({0, 500, 0}, Engine::Quaternion::Euler(90, 0, 0));
    auto& camera = eye.Add<Engine::Camera>();
    Engine::Entity& sea = Engine::Entity::Create("Sea");
    auto& water = sea.Add<HarroWaterRenderer>();
    EXPECT_TRUE(water.GetDrawParams(&camera, false, false).empty()) << "nothing is drawn without a material";

    water.waterMaterial = Engine::Material::Create("Water");
    water.size = {1000, 10, 1000};
    water.lodSettings.lodEndDist = 600;
    water.lodSettings.maxLodLevel = 2;
    water.useTransparency = false;
    // The fields were changed while the renderer was already active, so its segments have to be
    // rebuilt before the draw calls are requested.
    water.UpdateSegments(true);
    size_t segments = 0;
    std::vector<int> counts;
    for (const TerrainDrawParams& draw : water.GetDrawParams(&camera, false, false)) {
        counts.push_back(draw.elementCount);
        segments += draw.segmentData->size();
    }
    // Levels 0 to 2 have 4, 2 and 1 squares per side, with 6 indices each: 6 × 16 = 96, 6 × 4 = 24
    // and 6.
    EXPECT_EQ(counts, (std::vector<int>{96, 24, 6}));
    EXPECT_GT(segments, 100u);
    // Without transparency, the water's colour counts fully and the one behind it not at all.
    EXPECT_EQ(water.waterMaterial->GetInt("_SrcBlend"), 1);
    EXPECT_EQ(water.waterMaterial->GetInt("_DstBlend"), 0);
    EXPECT_FALSE(water.waterMaterial->HasKeyword("_FOAM_FROM_HEIGHT"));

    // The middle of the picture shows water without gaps between its squares.
    world.RunFrame(0);
    const auto withWater = Engine::TakeScreenshot();
    sea.SetActive(false);
    world.RunFrame(0);
    const auto without = Engine::TakeScreenshot();
    // Each pixel of the middle row must change when the sea is hidden. One that stays the same
    // would show the background through a gap.
    for (int i = 0; i < 16; ++i) EXPECT_NE(withWater.At(i, 8), without.At(i, 8)) << i;
}
