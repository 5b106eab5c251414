/*
 * Renders tiny offscreen pictures and judges clouds, their shadows and transparent objects by the
 * color of a few pixels. Most checks read the center pixel, 32, 18 of 64 by 36, and compare two
 * color channels, so that grey clouds give a difference near zero while a tinted object stands
 * out. The tests draw the same view again with one thing changed, such as a disabled component, to
 * show that this thing caused the difference.
 */
#include "match/render/clouds/CloudVolume.h"

#include <gtest/gtest.h>

#include "art/CloudField.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Quality.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"
#include "match/render/clouds/CloudShadows.h"
#include "match/render/clouds/RenderTransparentsFeature.h"
#include "match/render/map/Scenery.h"
#include "match/render/shadows/ShadowProbe.h"

using namespace Stratolance::Match;
using Engine::Vector3;

/// The drawn clouds hide exactly what the match's rules treat as hidden.
TEST(CloudVolume, HidesObjectsInsideOfClouds) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    const Art::CloudRecipe recipe = Art::CloudRecipe::Preset("archipelago");
    Engine::Entity& scenery = Engine::Entity::Create("Scenery");
    ShowSky(scenery, Art::SkyRecipe::Preset("day"), 16);
    ShowClouds(scenery, recipe);
    CloudVolume& clouds = *world.FindFirst<CloudVolume>();
    ASSERT_TRUE(clouds.VolumeData());

    Engine::Entity& eye = Engine::Entity::Create("Camera");
    eye.Add<Engine::Camera>().farPlane = 20000;
    // As a child of the camera, the wall stays 200 in front of it wherever the camera goes.
    // Whether it can be seen then depends only on the clouds around that spot.
    Engine::Entity& wall = Engine::Entity::Create("Wall", &eye);
    wall.SetLocalPosition({0, 0, 200});
    wall.SetLocalScale({90, 90, 1});
    auto& renderer = wall.Add<Engine::MeshRenderer>();
    renderer.mesh = Engine::Mesh::Cube();
    renderer.SetSharedMaterial(Engine::Material::Create("Lit"));
    renderer.OwnMaterial().Set("_BaseColor", Engine::Color{0.3f, 0, 0, 1});

    auto redness = [&] {
        // A frame of zero length draws the scene without letting time pass, so the readings differ
        // only by what the test has changed.
        world.RunFrame(0);
        const Engine::Color seen = Engine::UnpackColor(Engine::TakeScreenshot().At(32, 18));
        return seen.r - seen.g;
    };
    const Art::CloudField field(recipe);
    // Counts the dense samples in a block of 27: neighbors one column and one row away, and four
    // layers away. For i = 14 the offsets are 14 % 3 - 1 = 1 column, 14 / 3 % 3 * 4 - 4 = 0 layers
    // and 14 / 9 - 1 = 0 rows. There is no range check, so callers must stay at least that far
    // from the borders.
    auto densityAround = [&](int x, int y, int z) {
        int all = 0;
        for (int i = 0; i < 27; ++i) {
            const int column = x + i % 3 - 1, layer = y + i / 3 % 3 * 4 - 4, row = z + i / 9 - 1;
            // Columns vary fastest in the density array, then layers, then rows.
            all += field.Density()[size_t(column + recipe.columns * (layer + recipe.layers * row))] >= 128;
        }
        return all;
    };
    int inside = 0, outside = 0;
    for (int z = 10; z < recipe.rows - 10; z += 4) {
        for (int x = 10; x < recipe.columns - 10; x += 4) {
            const int around = densityAround(x, 14, z);
            // Only spots that are entirely clear or entirely dense are used. At the edge of a
            // cloud, the wall could be partly hidden and neither limit would apply.
            if (around != 0 && around != 27) continue;
            // Adding a half aims at the middle of a cell. The share runs from 0 to 1 across the
            // volume, so 0.5 lands on the recipe's center.
            const Vector3 share{(float(x) + 0.5f) / float(recipe.columns), 14.5f / float(recipe.layers),
                                (float(z) + 0.5f) / float(recipe.rows)};
            eye.SetPosition(recipe.center + Scale(share - Vector3::One / 2, recipe.size));
            if (around) {
                EXPECT_LT(redness(), 0.1f) << x << " " << z;
                ++inside;
            } else if (outside < 20) {
                EXPECT_GT(redness(), 0.2f) << x << " " << z;
                ++outside;
            }
        }
    }
    // Without these counts, a recipe that has no suitable spots would pass without a single
    // comparison.
    EXPECT_GT(inside, 3);
    EXPECT_GT(outside, 3);
    clouds.SetEnabled(false);
    EXPECT_GT(redness(), 0.2f);
}

/// Covers the whole sky with clouds. Returns the camera, which looks straight up.
static Engine::Entity& LookUpAtClouds() {
    Engine::Entity& scenery = Engine::Entity::Create("Scenery");
    ShowSky(scenery, Art::SkyRecipe::Preset("day"), 16);
    // The clouds fill heights from 1000 - 450 = 550 to 1450, well above the camera at 200.
    ShowClouds(scenery, {.center = {0, 1000, 0}, .size = {4000, 900, 4000}, .spacing = 600, .cover = 1, .puff = 450});

    Engine::Entity& eye = Engine::Entity::Create("Camera");
    eye.SetPlace({0, 200, 0}, Engine::Quaternion::Euler(-90, 0, 0));
    eye.Add<Engine::Camera>().farPlane = 20000;
    return eye;
}

/// Smoke in front of a cloud is visible, smoke behind it isn't.
TEST(CloudVolume, HidesSmokeThatIsBehindClouds) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    Engine::Entity& eye = LookUpAtClouds();
    Engine::Entity& smoke = Engine::Entity::Create("Smoke", &eye);
    auto& renderer = smoke.Add<Engine::MeshRenderer>();
    renderer.mesh = Engine::Mesh::Quad();
    renderer.SetSharedMaterial(Engine::Material::Create("Particle"));
    renderer.OwnMaterial().Set("_TintColor", Engine::Color{0.5f, 0, 0, 1});
    auto rednessAt = [&](float distance) {
        smoke.SetLocalPosition({0, 0, distance});
        // The size grows with the distance, 15 at 100 and 240 at 1600, so the smoke covers the
        // same part of the picture each time.
        smoke.SetLocalScale(Vector3::One * (distance * 0.15f));
        world.RunFrame(0);
        const Engine::Color seen = Engine::UnpackColor(Engine::TakeScreenshot().At(32, 18));
        return seen.r - seen.g;
    };
    // The camera looks up from 200, so this smoke is at a height of 300, below the clouds. At a
    // distance of 1600 it is at 1800, above their top.
    EXPECT_GT(rednessAt(100), 0.3f);
    EXPECT_LT(rednessAt(1600), 0.1f);
    world.FindFirst<CloudVolume>()->SetEnabled(false);
    EXPECT_GT(rednessAt(1600), 0.3f);
}

TEST(CloudVolume, DrawsCloudsAtAHigherResolutionThanTheSceneInMediumQuality) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    // Nothing else refers to this object, so constructing a feature is enough for frames to call
    // it. It asks for the scale during the frame, because the function needs the CameraFrame.
    struct Scale final : Engine::Feature {
        float seen = 0;
        void AddPasses(Engine::CameraFrame& frame) override {
            seen = CloudsRenderFeature::GetCloudsRenderScaleForCamera(frame);
        }
    } scale;
    Engine::Entity::Create("Camera").Add<Engine::Camera>();
    // Level 1 adds 0.1 to the scene's scale and level 2 adds 0.2, but the sum stops at 1: 0.9 +
    // 0.2 becomes 1.0. Levels 0 and 4 keep the scene's scale.
    for (auto [level, rendered, clouds] :
         {std::tuple{0, 0.7f, 0.7f}, {1, 0.7f, 0.8f}, {2, 0.7f, 0.9f}, {2, 0.9f, 1.0f}, {4, 0.7f, 0.7f}}) {
        Engine::Quality::Current().SetLevel(level);
        Engine::Quality::Current().SetRenderScale(rendered);
        world.RunFrame(0);
        EXPECT_NEAR(scale.seen, clouds, 1e-4f) << level;
    }
}

/// In most resolutions, the last pixels of the clouds' texture are only partly inside the picture.
TEST(CloudVolume, CoversThePictureUpToItsEdges) {
    constexpr int Width = 64, Height = 36;
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, Width, Height);
    LookUpAtClouds();
    // At this level the clouds' scale is 0.1 above the scene's. For 0.61 that makes 64 * 0.71 =
    // 45.44 pixels across, so the last one is cut.
    Engine::Quality::Current().SetLevel(1);
    for (const float scale : {0.61f, 0.648f, 0.7f, 0.77f, 1.0f}) {
        Engine::Quality::Current().SetRenderScale(scale);
        world.RunFrame(0);
        const Engine::Picture picture = Engine::TakeScreenshot();
        // Sky is bluer than cloud, so a gap along the border would differ from the pixel four
        // steps further in.
        const auto blueness = [&](int x, int y) {
            const Engine::Color seen = Engine::UnpackColor(picture.At(x, y));
            return seen.b - seen.r;
        };
        EXPECT_NEAR(blueness(Width / 2, 0), blueness(Width / 2, 4), 0.05f) << scale;
        EXPECT_NEAR(blueness(Width - 1, Height / 2), blueness(Width - 5, Height / 2), 0.05f) << scale;
    }
}

TEST(CloudVolume, CastsShadowsOnTheGround) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    Engine::Entity& scenery = Engine::Entity::Create("Scenery");
    ShowSky(scenery, Art::SkyRecipe::Preset("day"), 16);
    ShowClouds(scenery, {.center = {0, 1000, 0}, .size = {4000, 900, 4000}, .spacing = 600, .cover = 1, .puff = 450});
    Engine::Entity& eye = Engine::Entity::Create("Camera");
    eye.SetPlace({0, 200, 0}, Engine::Quaternion::Euler(90, 0, 0));
    eye.Add<Engine::Camera>().farPlane = 20000;
    Engine::Entity& ground = Engine::Entity::Create("Ground");
    ground.SetLocalScale({2000, 1, 2000});
    auto& renderer = ground.Add<Engine::MeshRenderer>();
    renderer.mesh = Engine::Mesh::Cube();
    renderer.SetSharedMaterial(Engine::Material::Create("Lit"));
    Engine::Entity& box = Engine::Entity::Create("Shadows");
    box.SetLocalScale({2000, 400, 2000});
    box.Add<ShadowProbe>().sun = Engine::Light::Sun();

    auto brightness = [&] {
        // The probe is updated before each picture, so that the second reading reflects the
        // disabled CloudShadows.
        world.FindFirst<ShadowProbe>()->UpdateShadowProbe();
        world.RunFrame(0);
        return Engine::UnpackColor(Engine::TakeScreenshot().At(32, 18)).g;
    };
    const float shaded = brightness();
    // Only the shadows go away and the clouds stay, so the extra brightness can't come from a
    // clearer sky.
    world.FindFirst<CloudShadows>()->SetEnabled(false);
    EXPECT_GT(brightness(), shaded + 0.12f);
}

/// Whatever is drawn last covers the rest, so the picture shows the order of the two parts.
TEST(RenderTransparentsFeature, DrawsNearAndFarObjectsSeparately) {
    constexpr int Layer = 9;
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 36);
    Engine::Entity& eye = Engine::Entity::Create("Camera");
    auto& camera = eye.Add<Engine::Camera>();
    // The camera itself skips this layer, so the sheets can reach the picture only through the
    // feature.
    camera.layerMask = ~(1u << Layer);
    camera.farPlane = 1000;
    for (auto [distance, color] : {std::pair{100.0f, Engine::Color{0, 1, 0, 1}}, {900.0f, Engine::Color{1, 0, 0, 1}}}) {
        Engine::Entity& sheet = Engine::Entity::Create("Sheet", &eye);
        sheet.SetLayer(Layer);
        sheet.SetLocalPosition({0, 0, distance});
        // Scaling by the distance makes both sheets look equally large, so they overlap at the
        // center pixel.
        sheet.SetLocalScale(Vector3::One * distance);
        auto& renderer = sheet.Add<Engine::MeshRenderer>();
        renderer.mesh = Engine::Mesh::Quad();
        renderer.SetSharedMaterial(Engine::Material::Create("Particle"));
        renderer.OwnMaterial().Set("_TintColor", color);
    }
    auto greenness = [&](float split, bool swapped) {
        RenderTransparentsFeature::Settings settings;
        settings.layerMask = 1u << Layer;
        settings.nearPlaneEnd = split;
        if (swapped) std::swap(settings.nearPassEvent, settings.farPassEvent);
        // The feature exists only until the lambda returns, so the picture has to be taken before
        // that and the next call starts without it.
        const RenderTransparentsFeature feature(settings);
        world.RunFrame(0);
        const Engine::Color seen = Engine::UnpackColor(Engine::TakeScreenshot().At(32, 18));
        return seen.g - seen.r;
    };
    // With the default events, the far part is drawn after the near one, so red from 900 covers
    // green from 100. Swapping the events reverses this.
    EXPECT_LT(greenness(500, false), -0.3f);
    EXPECT_GT(greenness(500, true), 0.3f);
    EXPECT_GT(greenness(1000, false), 0.3f) << "everything counts as near and is drawn in the usual order";
    EXPECT_NEAR(greenness(0.1f, false), 0, 0.1f) << "such a short distance is invalid";
    // Drawing in two parts must leave the camera's own planes as they were. The split of 0.1 above
    // lies in front of this near plane.
    EXPECT_EQ(camera.nearPlane, 0.3f);
    EXPECT_EQ(camera.farPlane, 1000);
}
