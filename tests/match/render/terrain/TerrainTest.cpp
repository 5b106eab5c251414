/*
 * Checks the terrain from its helper functions up to the finished picture. MakeLand builds the
 * same synthetic hills for each test that needs a renderer, and MakeCamera adds a view of them.
 * Some tests inspect the list of draw calls that the renderer returns for a camera, others render
 * a frame and judge its pixels. Changes to the asset's fields reach the material through
 * UpdateMaterial, so tests call it between a change and the next frame. Props and trees are told
 * about levels of detail by the land's prop manager.
 */
#include <gmock/gmock.h>

#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"
#include "engine/render/PictureFile.h"
#include "match/render/terrain/HarroTerrainHeightmap.h"
#include "match/render/terrain/IndexBufferGen.h"
#include "match/render/terrain/ProceduralTerrainProp.h"
#include "match/render/terrain/TerrainMeshUtils.h"
#include "support/LogLines.h"

using namespace Stratolance::Match;
using Engine::Entity, Engine::Vector3;

namespace {
/// Returns 4 × 4 km of steep hills, in 8 × 8 segments.
HarroTerrainRenderer& MakeLand() {
    constexpr int Side = 256;
    std::vector<uint16_t> heights;
    for (int i = 0; i < Side * Side; ++i) {
        const auto x = float(i % Side), z = float(i / Side);
        // The product lies between -1 and 1, so the result lies between 0 and 65,534 and fits into
        // 16 bits. A hill is repeated after about 7 samples, or 112 m.
        heights.push_back(uint16_t((std::sin(x * 0.9f) * std::cos(z * 0.7f) + 1) * 32767));
    }
    Engine::TextureOptions options;
    options.width = options.height = Side;
    options.format = Engine::TextureFormat::R16;
    auto asset = std::make_shared<HarroTerrain>();
    asset->size = {4096, 100, 4096};
    asset->heightMap = Engine::Texture::Create(options, std::as_bytes(std::span(heights)));
    asset->OnEnable();

    Entity& entity = Entity::Create("Land");
    // The entity stays inactive until the asset, the settings and the bounds of all segments are
    // set, because the renderer starts with them.
    entity.SetActive(false);
    auto& land = entity.Add<HarroTerrainRenderer>();
    land.terrainAsset = asset;
    land.segments = 8;
    land.lodSettings.lodEndDist = 1500;
    land.lodSettings.maxLodLevel = 3;
    land.enableShadowProbe = false;
    for (int i = 0; i < 64; ++i) {
        // Segments are numbered row by row, and each covers an eighth of the land per side.
        // Segment 36 is in column 4 and row 4, so it starts at (0.5, 0.5), the middle of the land.
        land.segmentBounds.push_back(land.GetBounds(float(i % 8) / 8, float(i / 8) / 8, 0.125f, 0.125f, 0, -1));
    }
    entity.SetActive(true);
    return land;
}

Engine::Camera& MakeCamera(Vector3 place, Vector3 target) {
    auto& camera = Entity::Create("Camera").Add<Engine::Camera>();
    // The land must be in range even for a camera 9,000 m above it.
    camera.farPlane = 20000;
    camera.Owner().SetPosition(place);
    // The position has to be set first, since the direction to the target depends on it.
    camera.Owner().LookAt(target);
    return camera;
}
}  // namespace

TEST(TerrainLods, GetCoarserWithDistance) {
    HarroTerrainLodSettings lods;
    // The two points differ by 1,000 in height, and yet the first pair gets level 0: only the
    // horizontal distance counts. Beyond the end of the range, the level stays at 6.
    for (auto [away, lod] : {std::pair{0.0f, 0}, {50, 3}, {99, 6}, {150, 6}}) {
        EXPECT_EQ(lods.LodForPoint({away, 0, 0}, {0, 1000, 0}), lod) << away;
    }
    // The distance is above zero even for a point in the middle of the bounds.
    EXPECT_GT(lods.DistanceForBounds({{}, {10, 10, 10}}, {}), 0);
    // The first three results are the powers of two in the quotient of the arguments: 1024 / 16 =
    // 64 = 2^6. The last one is lower than that, 1 instead of 3 for 8 / 1.
    EXPECT_EQ(lods.GetMaxLod(1024, 16), 6);
    EXPECT_EQ(lods.GetMaxLod(64, 16), 2);
    EXPECT_EQ(lods.GetMaxLod(16, 16), 0);
    EXPECT_EQ(lods.GetMaxLod(8, 1), 1);
    // An empty range must not lead to a division by zero: all points beyond it get the coarsest
    // level, and the eye's own place gets the finest.
    lods.lodStartDist = lods.lodEndDist;
    EXPECT_EQ(lods.LodForPoint({200, 0, 0}, {}), 6);
    EXPECT_EQ(lods.LodForPoint({}, {}), 0);
}

TEST(TerrainGrid, IndicesStartWithThoseOfSmallerGrids) {
    const std::vector<uint16_t> indices = IndexBufferGen::GetGridIndexBuffer(3);
    // A grid of 3 × 3 vertices has four squares with six indices each. The first square comes
    // first, and then the three that enlarge it to 2 × 2, down the right column and back along the
    // lower row. A draw call can thus use the start of one large buffer for a smaller grid.
    EXPECT_EQ(indices, (std::vector<uint16_t>{0, 3, 1, 3, 4, 1, 1, 4, 2, 4, 5, 2, 4, 7, 5, 7, 8, 5, 3, 6, 4, 6, 7, 4}));
    // 255 × 255 squares × 6 = 390,150. With 256 vertices per side, the highest index is 65,535,
    // the last that fits into 16 bits.
    EXPECT_EQ(IndexBufferGen::GetGridIndexBuffer(256).size(), 390150u);
}

TEST(TerrainHeights, ArePackedIntoEightBits) {
    const std::vector<uint16_t> heights{65535, 65534, 32768, 257, 256};
    const std::vector<std::byte> bytes = HarroTerrainHeightmap::To8Bits(heights);
    // The results are those of a division by 257, rounded down: 65534 / 257 gives 254, and 256 /
    // 257 gives 0. Taking the upper byte would give 255 and 1 instead.
    const int expected[] = {255, 254, 127, 1, 0};
    for (size_t i = 0; i < heights.size(); ++i) EXPECT_EQ(int(bytes[i]), expected[i]) << heights[i];
}

TEST(TerrainMaterials, MatchTheAssetsLayers) {
    Engine::World world{{.content = "content"}};
    HarroTerrain terrain;
    terrain.name = "Island";
    terrain.layers.resize(3);
    terrain.vegetationLayers.resize(1);
    auto& log = Support::LogLines::Of(world);
    const auto material = terrain.Material();
    // A vegetation layer without a material causes a warning with its index and the asset's name,
    // but the terrain's own material is still made.
    EXPECT_THAT(log.Take(), testing::Contains("warning: No material set for vegetation layer 0 in Island"));
    // This is the value without a height map.
    EXPECT_EQ(terrain.Resolution(), 1024);
    terrain.ToggleCommonKeyword(ShaderProps::ProceduralKeyword, true);
    terrain.UpdateMaterial();
    // The material was fetched before the update, so this also shows that the same object is
    // changed and not replaced.
    EXPECT_TRUE(material->HasKeyword("_PROCEDURAL"));
    for (const char* count : {"_LAYERCOUNT_ONE", "_LAYERCOUNT_TWO", "_LAYERCOUNT_THREE", "_LAYERCOUNT_FOUR"}) {
        // Exactly one of the four keywords may be set. The std::string makes this a comparison of
        // text and not of pointers.
        EXPECT_EQ(material->HasKeyword(count), count == std::string("_LAYERCOUNT_THREE")) << count;
    }
}

TEST(TerrainRenderer, DrawsEachLevelInOneCall) {
    Engine::World world{{.content = "content"}};
    HarroTerrainRenderer& land = MakeLand();
    const Engine::Camera& camera = MakeCamera({0, 200, -2000}, {0, 0, 2000});
    const auto& seen = land.GetDrawParams(&camera, false, false);
    // Levels 0 to 3 make four calls.
    ASSERT_EQ(seen.size(), 4u);
    for (size_t lod = 0; lod < 4; ++lod) {
        // A segment has 256 / 8 = 32 squares per side at level 0 and half as many at each further
        // level. Level 3 has 4 × 4 squares, so 96 indices.
        EXPECT_EQ(seen[lod].elementCount, 6 * (32 >> lod) * (32 >> lod));
        EXPECT_FALSE(seen[lod].segmentData->empty());
    }
    land.terrainAsset->vegetationLayers = {{Engine::Material::Create("Lit"), 2}};
    land.terrainAsset->UpdateMaterial();
    const auto& withPlants = land.GetDrawParams(&camera, false, false);
    // The vegetation layer adds one call per level after the four of the ground.
    ASSERT_EQ(withPlants.size(), 8u);
    EXPECT_EQ(withPlants[4].elementCount, withPlants[0].elementCount / 4);
    EXPECT_FALSE(withPlants[4].useIndexBuffer);
    const auto& shadows = land.GetDrawParams(nullptr, true, true);
    // Without a camera, there is no distance to choose levels by or view to skip segments for. All
    // 64 segments go into one call at level 1, with 16 squares per side.
    ASSERT_EQ(shadows.size(), 1u);
    EXPECT_EQ(shadows[0].segmentData->size(), 64u);
    EXPECT_EQ(shadows[0].elementCount, 6 * 16 * 16);
    EXPECT_EQ(shadows[0].block->GetVector("_LodData").x, 1);

    land.useYClipping = true;
    // The land is at most 100 high, so no segment reaches the threshold and no call is left.
    land.yClipThreshold = 150;
    EXPECT_TRUE(land.GetDrawParams(nullptr, true, false).empty());
}

TEST(TerrainRenderer, SkipsSegmentsOutsideOfTheView) {
    Engine::World world{{.content = "content"}};
    HarroTerrainRenderer& land = MakeLand();
    const auto drawn = [&](Vector3 place, Vector3 target) {
        size_t count = 0;
        for (const auto& part : land.GetDrawParams(&MakeCamera(place, target), false, false))
            count += part.segmentData->size();
        return count;
    };
    // The bounding spheres of these segments reach 150 m higher than the land.
    EXPECT_EQ(drawn({0, 250, 0}, {0, 1250, 1}), 0u);
    EXPECT_EQ(drawn({0, 9000, 0}, {0, 0, 1}), 64u);
}

/// The small picture of the target in a corner of the screen is such a case.
TEST(TerrainRenderer, SmallPicturesUseLessDetailAndDoNotAffectTrees) {
    struct Tree : TerrainObjectManager::IProceduralTerrainObject {
        // Collects each notification, so its size tells how often the tree was told about a level.
        std::vector<int> lods;
        Vector3 Position() override { return {0, 0, 700}; }
        void OnLodChanged(int lod) override { lods.push_back(lod); }
    } tree;
    Engine::World world{{.content = "content"}};
    HarroTerrainRenderer& land = MakeLand();
    land.PropManager().AddObject(tree);
    Engine::Camera& camera = MakeCamera({0, 200, 0}, {0, 0, 2000});
    const auto triangles = [&] {
        size_t count = 0;
        for (const auto& part : land.GetDrawParams(&camera, false, false))
            count += part.segmentData->size() * size_t(part.elementCount) / 3;
        return count;
    };
    const size_t whole = triangles();
    // The first call for the camera has told the tree its level.
    ASSERT_EQ(tree.lods.size(), 1u);
    camera.target = Engine::Texture::Create({.width = 200, .height = 144, .target = true});
    EXPECT_LT(triangles(), whole / 2);
    // The level for the small picture is not passed on to the tree. Otherwise, it would change
    // back and forth between two pictures of the same frame.
    EXPECT_EQ(tree.lods.size(), 1u);
    land.PropManager().RemoveObject(tree);
}

TEST(TerrainRenderer, LeavesNoGapsBetweenLevels) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 480, 270);
    MakeLand();
    Engine::Camera& camera = MakeCamera({}, Vector3::Forward);
    camera.clearMode = Engine::ClearMode::Color;
    // The land has no magenta, so a magenta pixel means that the background shows through a gap.
    camera.background = {1, 0, 1, 1};
    camera.postEffects = false;
    camera.fieldOfView = 40;
    for (Vector3 place : {Vector3{-700, 700, -900}, {30, 900, 20}, {260, 500, -400}, {-1000, 900, -300}}) {
        camera.Owner().SetPosition(place);
        // The camera looks down by about 51°. With a field of view of 40°, even the upper edge of
        // the picture points down by 31°, so no sky is seen that could pass for a gap.
        camera.Owner().LookAt(place + Vector3{200, -400, 250});
        world.RunFrame(0.02);
        const Engine::Picture picture = Engine::TakeScreenshot();
        int gaps = 0;
        // Red is in the lowest byte and green in the next. Shifts bind more tightly than &, so the
        // second part needs no further brackets.
        for (uint32_t pixel : picture.pixels) gaps += (pixel & 0xFF) > 200 && (pixel >> 8 & 0xFF) < 50;
        EXPECT_EQ(gaps, 0) << place.x;
    }
}

TEST(TerrainRenderer, DrawsEveryKindOfGround) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    HarroTerrainRenderer& land = MakeLand();
    HarroTerrain& asset = *land.terrainAsset;
    Engine::Camera& camera = MakeCamera({0, 900, 0}, {0, 0, 10});
    camera.postEffects = false;
    auto& log = Support::LogLines::Of(world);
    const auto middle = [&] {
        asset.UpdateMaterial();
        world.RunFrame(0.02);
        return Engine::TakeScreenshot().At(32, 18);
    };
    // Only ambient light is used, so that the picture depends on colours alone.
    Engine::Environment::Current().ambientMode = Engine::AmbientMode::OneColor;
    Engine::Environment::Current().sky = Engine::Color{1, 1, 1, 1};
    const TerrainLayer red{.colorBase = {1, 0, 0, 1}, .colorTop = {1, 0, 0, 1}};
    const TerrainLayer green{.colorBase = {0, 1, 0, 1}, .colorTop = {0, 1, 0, 1}};
    const auto isRed = [](uint32_t pixel) { return (pixel & 0xFF) > 100 && (pixel >> 8 & 0xFF) < 60; };
    const auto isGreen = [](uint32_t pixel) { return (pixel & 0xFF) < 60 && (pixel >> 8 & 0xFF) > 100; };

    asset.layers = {red};
    EXPECT_TRUE(isRed(middle()));
    // Only the first layer is green, so a share of any other layer would show up as red.
    asset.layers = {green, red, red, red};
    asset.layerMode = LayerMode::Gradient;
    asset.usePixelNormals = false;
    Engine::TextureOptions onePixel;
    // The length is given so that the literal's closing zero isn't part of the four bytes of the
    // pixel.
    asset.controlMap = Engine::Texture::Create(onePixel, std::as_bytes(std::span("\xFF\0\0\0", 4)));
    EXPECT_TRUE(isGreen(middle())) << "the control map selects only the first layer";
    asset.layerMode = LayerMode::Color;
    asset.useHeightLayer = true;
    asset.heightLayer = red;
    // The lowest land is at 0, so even that is above -10. The first of the normal layers is still
    // green, so red can come only from the height layer.
    asset.heightLayerHeight = -10;
    EXPECT_TRUE(isRed(middle())) << "all land lies above this height";
    // The height layer is turned off first, or it could be the cause of the red that the colour
    // map has to produce.
    asset.useHeightLayer = false;
    asset.colorMapMode = ColorMapMode::Replace;
    asset.colorMap = Engine::Texture::Create(onePixel, std::as_bytes(std::span("\xFF\0\0\0", 4)));
    EXPECT_TRUE(isRed(middle()));
    // A shader variant that fails could log an error and still leave a plausible colour, so the
    // log is checked as well.
    EXPECT_THAT(log.Take(), testing::Not(testing::Contains(testing::StartsWith("error"))));
}

TEST(TerrainRenderer, FollowsChangesOfTheLight) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    HarroTerrainRenderer& land = MakeLand();
    // Reflections and highlights are turned off and the ground is white, so that its brightness
    // follows the ambient light.
    land.useEnvironmentReflections = land.useSpecularHighlights = false;
    land.terrainAsset->colorMapMode = ColorMapMode::Replace;
    land.terrainAsset->colorMap = Engine::Texture::White();
    land.terrainAsset->UpdateMaterial();
    MakeCamera({0, 900, 0}, {0, 0, 10}).postEffects = false;
    Engine::Environment& light = Engine::Environment::Current();
    light.ambientMode = Engine::AmbientMode::OneColor;
    const auto brightness = [&](float sky) {
        light.sky = Engine::Color{sky, sky, sky, 1};
        world.RunFrame(0.02);
        return int(Engine::TakeScreenshot().At(32, 18) >> 8 & 0xFF);
    };
    EXPECT_GT(brightness(0.8f), 120);
    EXPECT_LT(brightness(0.1f), 60);
    // The light is changed in both directions without an update of the material, so a value kept
    // from the first frame would be noticed.
    EXPECT_GT(brightness(0.8f), 120);
}

TEST(TerrainRenderer, FadesOutWhereObjectsAreCloseBehindIt) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    HarroTerrain& asset = *MakeLand().terrainAsset;
    asset.colorMapMode = ColorMapMode::Replace;
    asset.colorMap = Engine::Texture::Black();
    MakeCamera({0, 900, 0}, {0, 0, 10}).postEffects = false;
    Entity& buried = Entity::Create("Buried");
    // A quad stands upright by default; the turn lays it flat, 5 m below the lowest ground.
    buried.SetPlace({0, -5, 0}, Engine::Quaternion::AngleAxis(90, Vector3::Right));
    buried.SetLocalScale(Vector3::One * 4000);
    auto& renderer = buried.Add<Engine::MeshRenderer>();
    renderer.mesh = Engine::Mesh::Quad();
    renderer.SetSharedMaterial(Engine::Material::Create("Lit"));
    renderer.OwnMaterial().SetKeyword("_EMISSION", true);
    renderer.OwnMaterial().Set("_EmissionColor", Engine::Color{5, 0, 0, 1});
    const auto redPixels = [&](float range) {
        // A range of 0 turns blending off altogether.
        asset.enableDepthBlend = range > 0;
        asset.depthBlendRange = range;
        asset.UpdateMaterial();
        world.RunFrame(0.02);
        int count = 0;
        for (uint32_t pixel : Engine::TakeScreenshot().pixels) count += Engine::UnpackColor(pixel).r > 0.5f;
        return count;
    };
    EXPECT_EQ(redPixels(0), 0);
    EXPECT_GT(redPixels(200), 300);
    // The picture has 64 × 36 = 2,304 pixels, so a land that vanished completely would exceed this
    // limit.
    EXPECT_LT(redPixels(200), 2000) << "only some pixels, like a thin veil";
}

TEST(TerrainProps, StandOnTheGroundAsItIsDrawn) {
    Engine::World world{{.content = "content"}};
    HarroTerrainRenderer& land = MakeLand();
    auto addProp = [&](Vector3 place) -> ProceduralTerrainProp& {
        auto& prop = Entity::Create("Rock").Add<ProceduralTerrainProp>();
        prop.Owner().SetPosition(place);
        prop.terrain = &land;
        // The ground's height under the prop at levels 0, 1 and 2.
        prop.heightCache = {10, 20, 30};
        return prop;
    };
    ProceduralTerrainProp& prop = addProp({100, 12, 100});
    auto& log = Support::LogLines::Of(world);
    // The land is centred on the origin and ends at x = 2048, so this place would be in column 8,
    // after the last one, 7.
    ProceduralTerrainProp& outside = addProp({2048, 12, 0});
    Entity::Create("Lost").Add<ProceduralTerrainProp>();
    world.RunFrame(0.02);
    EXPECT_THAT(log.Take(),
                testing::IsSupersetOf({"error: Object doesn't overlap with terrain!",
                                       "warning: Lost has a ProceduralTerrainProp component but no terrain set!"}));

    // (100 + 2048) / 512 is about 4.2, both for x and for z, so the prop is in column 4 of row 4.
    const int segment = 4 * 8 + 4;
    land.PropManager().SetLodForSegment(segment, 1);
    // The prop was placed at 12, which is 2 above its height at level 0. It keeps this distance:
    // 20 + 2 = 22.
    EXPECT_EQ(prop.Owner().Position().y, 22);
    prop.Owner().SetPosition({100, 5, 100});
    land.PropManager().SetLodForSegment(segment, 1);
    EXPECT_EQ(prop.Owner().Position().y, 5) << "nothing has changed";
    land.UpdateSegments(true);
    land.PropManager().SetLodForSegment(segment, 7);
    // Level 7 is limited to the last height in the cache: 30 + 2 = 32. The 2 is still that of the
    // first placement, not one derived from the changed height of 5.
    EXPECT_EQ(prop.Owner().Position().y, 32)
        << "props stay when the quality changes; the height comes from the coarsest level";
    EXPECT_EQ(outside.Owner().Position().y, 12);

    prop.Owner().Destroy();
    world.RunFrame(0.02);
    // The destroyed prop must have left the manager by now, or this call would reach an object
    // that no longer exists.
    land.PropManager().SetLodForSegment(segment, 0);
}

TEST(TerrainMesh, IsAGridOfHeights) {
    Engine::World world{{.content = "content"}};
    Engine::Mesh mesh;
    TerrainMeshUtils::GenerateMesh(mesh, nullptr, {10, 2, 10}, 1, 1, true);
    ASSERT_EQ(mesh.vertices.size(), 4u);
    // One segment per side gives 2 × 2 vertices, row by row and centred on the origin. Without a
    // height map, they all lie at y = 0.
    EXPECT_EQ(mesh.vertices[3].position, (Vector3{5, 0, 5}));
    EXPECT_EQ(mesh.vertices[1].uv, (Engine::Vector2{1, 0}));
    EXPECT_EQ(mesh.indices, (std::vector<uint32_t>{0, 2, 3, 0, 3, 1}));

    Engine::GraphicsDevice::OpenOffscreen(world, 8, 8);
    TerrainMeshUtils::GenerateMesh(mesh, Engine::Texture::White().get(), {10, 2, 10}, 1, 1, false);
    // White is the greatest height, so the vertex is raised by the full 2 of the size.
    EXPECT_EQ(mesh.vertices[0].position.y, 2);
}
