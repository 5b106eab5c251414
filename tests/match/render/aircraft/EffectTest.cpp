/*
 * Builds small entities from JSON, steps a world by fixed amounts of time and reads the outcome
 * back from components: mesh vertices, material values, particle counts and bounds. The frame
 * times add up within a test, and the expected numbers are worked out from them, so changing one
 * RunFrame shifts the checks after it. The fixture opens the offscreen device and adds a camera
 * before a test makes its entities.
 */
#include <gmock/gmock.h>

#include <set>

#include "data/game/GameUtils.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/jets/effects/FlareShower.h"
#include "match/jets/effects/VfxSimpleFade.h"
#include "match/jets/state/HealthComponent.h"
#include "match/render/aircraft/AnimatedTextureUVs.h"
#include "match/render/aircraft/BlinkLights.h"
#include "match/render/aircraft/ParticleControls.h"
#include "match/render/aircraft/ParticleSystemEmissionPoints.h"
#include "match/render/aircraft/WaterSystem.h"

namespace Stratolance::Match {

using Engine::Entity;
using Engine::MeshRenderer;
using Engine::Vector2;
using Engine::Vector3;

struct EffectTest : testing::Test {
    Engine::World world{{.content = "content"}};

    EffectTest() {
        Engine::GraphicsDevice::OpenOffscreen(world, 64, 64);
        // The camera stays where it is created. The emission test depends on this: z = 5 counts as
        // in front of it, z = -500 as behind it.
        Entity::Create("Camera").Add<Engine::Camera>();
    }
    static Entity& Make(const char* components) {
        return Engine::MakeEntity(Engine::ParseJson(components), Engine::World::Current().GetScenes().Active(), nullptr,
                                  "test");
    }
};

TEST_F(EffectTest, BlinkingLightsStandOutsideOfTheJetsMesh) {
    Entity& cube = Make(R"({"scale": [4, 2, 2], "components": [{"type": "MeshRenderer", "mesh": "cube"}], "children": [
        {"position": [7, 7, 7], "components": [{"type": "MeshRenderer", "materials": [{"shader": "BlinkLights"}]},
            {"type": "BlinkLights", "numLights": 40, "offset": 0.5, "samples": 4, "colors": ["#FF0000", "#00FF00"]}]}]})");
    world.RunFrame(0.1f);
    const auto mesh = cube.Child(0).Get<MeshRenderer>()->mesh;
    ASSERT_TRUE(mesh);
    ASSERT_EQ(mesh->vertices.size(), 160u);
    std::set<uint32_t> colors;
    for (const auto& vertex : mesh->vertices) {
        // The vertices go through the cube's transform, not the child's, so the child's position
        // of 7, 7, 7 must not move the lights. The cube reaches 2, 1 and 1 from its center, so a
        // light at x = 2.5 is 0.5 outside.
        const Vector3 p = cube.TransformPoint(vertex.position);
        const Vector3 out{std::abs(p.x) - 2, std::abs(p.y) - 1, std::abs(p.z) - 1};
        EXPECT_NEAR(std::max({out.x, out.y, out.z}), 0.5f, 1e-3f);
        // The mask drops the top byte. Red sits in the lowest byte, so "#FF0000" is expected as
        // 0x0000FF.
        colors.insert(vertex.color & 0xFFFFFF);
    }
    EXPECT_EQ(colors, (std::set<uint32_t>{0x0000FF, 0x00FF00}));
}

TEST_F(EffectTest, RunsThroughItsGradientEachTimeItIsShown) {
    Entity& glow = Make(R"({"components": [{"type": "MeshRenderer", "mesh": "quad"}, {"type": "VfxSimpleFade",
        "lifetime": 2, "baseColor": [1, 0.5, 1, 1], "colorOverLifetime": [[0, [1, 1, 1, 1]], [1, [1, 1, 1, 0]]]}]})");
    const auto alpha = [&] { return glow.Get<MeshRenderer>()->GetBlock().GetColor("_Color").a; };
    // 0.5 of 2 seconds is a quarter of the gradient, which gives an alpha of 1 - 0.25 = 0.75.
    // Green is the base color's 0.5 times the gradient's 1.
    world.RunFrame(0.5f);
    EXPECT_NEAR(alpha(), 0.75f, 1e-3f);
    EXPECT_NEAR(glow.Get<MeshRenderer>()->GetBlock().GetColor("_Color").g, 0.5f, 1e-3f);
    world.RunFrame(3);
    EXPECT_EQ(alpha(), 0);
    // Showing the entity again has to restart the gradient; otherwise alpha would still be 0 a
    // second later, not 0.5.
    glow.SetActive(false);
    glow.SetActive(true);
    world.RunFrame(1);
    EXPECT_NEAR(alpha(), 0.5f, 1e-3f);
}

TEST_F(EffectTest, EmitsFromAllPointsAtTheRateOfTheParticles) {
    Entity& smoke = Make(R"({"position": [0, 0, 5], "components": [{"type": "ParticleSystem", "playOnEnable": false,
        "rate": 4, "life": 100, "speed": 0}, {"type": "ParticleSystemEmissionPoints", "points": ["Left", "Right"]}],
        "children": [{"name": "Left"}, {"name": "Right"}]})");
    // 52 frames are 1.04 seconds: enough for four particles per point at a rate of 4, too short
    // for a fifth. The life of 100 seconds keeps them all in the count.
    for (int i = 0; i < 52; ++i) world.RunFrame(0.02f);
    EXPECT_EQ(smoke.Get<Engine::ParticleSystem>()->Count(), 2 * 4);
    // All points are behind the camera now.
    for (Entity* point : {&smoke, &smoke.Child(0), &smoke.Child(1)}) point->SetPosition({0, 0, -500});
    // Without this, the 8 long-lived particles would stay in the count. In the same time, the
    // points now emit 2 in total instead of 8.
    smoke.Get<Engine::ParticleSystem>()->Clear();
    for (int i = 0; i < 52; ++i) world.RunFrame(0.02f);
    EXPECT_EQ(smoke.Get<Engine::ParticleSystem>()->Count(), 2);
}

TEST_F(EffectTest, PlaysASpriteSheetRowByRowFromTheTop) {
    Entity& flame =
        Make(R"({"components": [{"type": "MeshRenderer", "mesh": "quad", "materials": [{"shader": "Particle"}]},
        {"type": "AnimatedTextureUVs", "_uvTieX": 4, "_uvTieY": 2, "_fps": 10}]})");
    const auto corner = [&] {
        const auto tiling = flame.Get<MeshRenderer>()->SharedMaterial()->GetVector("_MainTex_ST");
        EXPECT_EQ(Vector2(tiling.x, tiling.y), Vector2(0.25f, 0.5f));
        return Vector2{tiling.z, tiling.w};
    };
    world.RunFrame(0.05f);
    EXPECT_EQ(corner(), Vector2(0, 0.5f));
    // 0.55 seconds at 10 pictures per second is picture 5, counted from 0: column 5 % 4 = 1 of the
    // lower row, so the offset is 0.25 and 0.
    world.RunFrame(0.5f);
    EXPECT_EQ(corner(), Vector2(0.25f, 0)) << "the sixth picture";
    // A pause freezes the picture but not the clock. The total reaches 0.05 + 0.5 + 0.1 + 0.2 =
    // 0.85 seconds, which is picture 8 and wraps to 0. With a stopped clock, picture 7 would show.
    flame.Get<AnimatedTextureUVs>()->SetPause(true);
    world.RunFrame(0.1f);
    EXPECT_EQ(corner(), Vector2(0.25f, 0));
    flame.Get<AnimatedTextureUVs>()->SetPause(false);
    world.RunFrame(0.2f);
    EXPECT_EQ(corner(), Vector2(0, 0.5f)) << "the sheet starts again";
}

TEST_F(EffectTest, SparksWithTheSameSeedMoveTheSameWay) {
    Entity& sparks = Make(R"({"children": [
        {"name": "A", "components": [{"type": "ParticleSystem", "playOnEnable": false, "rate": 50, "speed": [1, 9]}]},
        {"name": "B", "components": [{"type": "ParticleSystem", "playOnEnable": false, "rate": 50, "speed": [1, 9]}]}],
        "components": [{"type": "VfxRandomSeed", "Psystems": ["A", "B"], "playOnAwake": true}]})");
    for (int i = 0; i < 20; ++i) world.RunFrame(0.02f);
    Vector3 centers[2];
    float radius = 0;
    for (int i = 0; i < 2; ++i) sparks.Child(i).Get<Engine::ParticleSystem>()->Sphere(centers[i], radius);
    // Speeds are random between 1 and 9, so equal centers mean that both systems drew the same
    // numbers. The radius check makes sure that the test doesn't compare two empty or motionless
    // systems.
    EXPECT_GT(radius, 1);
    EXPECT_EQ(centers[0], centers[1]);
}

TEST_F(EffectTest, FlaresFallAndSpread) {
    Entity& flares = Make(R"({"components": [{"type": "ParticleSystem", "playOnEnable": false, "speed": 0},
        "FlareShower"]})");
    // The particles have no speed of their own and don't start by themselves, so the movement seen
    // after 50 * 0.02 = 1 second comes from FlareShower.
    flares.Get<FlareShower>()->Play();
    for (int i = 0; i < 50; ++i) world.RunFrame(0.02f);
    Vector3 center;
    float radius = 0;
    flares.Get<Engine::ParticleSystem>()->Sphere(center, radius);
    EXPECT_LT(center.y, -5);
    EXPECT_GT(radius, 15);
}

TEST_F(EffectTest, ShowsAValueByRotationAndSize) {
    Entity& meter = Make(R"({"children": [{"name": "Speed", "components": ["ParticleSystem"]},
        {"name": "Ring", "components": ["ParticleSystem"]}], "components": [{"type": "VfxClusterIndicatorControl",
        "speedMeter": "Speed", "proxRing": "Ring", "minRotation": 100, "maxRotation": 300, "minSize": 2, "maxSize": 6}]})");
    // Values outside of 0 to 1 are clamped. In between they are interpolated: 0.5 gives a rotation
    // of 100 + 0.5 * 200 = 200 and a size of 2 + 0.5 * 4 = 4.
    for (auto [value, spin, size] : {std::tuple{-1.0f, 100.0f, 2.0f}, {0.5f, 200.0f, 4.0f}, {3.0f, 300.0f, 6.0f}}) {
        meter.Get<VfxClusterIndicatorControl>()->SetLerpedThreshold(value);
        EXPECT_EQ(meter.Find("Speed")->Get<Engine::ParticleSystem>()->spin, Engine::Span(spin));
        EXPECT_EQ(meter.Find("Ring")->Get<Engine::ParticleSystem>()->sizeOverLife.At(0.3f), size);
    }
}

TEST_F(EffectTest, AnimatedFlamesFollowTheThrust) {
    Entity& engine = Make(R"({"components": [{"type": "AfterburnerParticles", "afterburnerCloud": "Cloud",
        "renderers": ["Flame"]}], "children": [{"name": "Cloud", "components": ["ParticleSystem"]}, {"name": "Flame",
        "active": false, "components": [{"type": "MeshRenderer", "mesh": "quad", "materials": [{"shader": "Particle",
        "values": {"_TintColor": [1, 0.5, 0, 1]}}]}, "AnimatedTextureUVs"]}]})");
    auto& flames = *engine.Get<AfterburnerParticles>();
    flames.Setup();
    EXPECT_TRUE(engine.Find("Flame")->ActiveSelf());
    flames.UpdateParticles(0.4f, 30, {1, 1, 3});
    EXPECT_EQ(engine.LocalScale(), Vector3(1, 1, 3));
    EXPECT_EQ(engine.Find("Cloud")->Get<Engine::ParticleSystem>()->speed, Engine::Span(30));
    // The tint's alpha takes the first argument, 0.4, while red, green and blue stay as the
    // material has them.
    EXPECT_EQ(engine.Find("Flame")->Get<MeshRenderer>()->SharedMaterial()->GetColor("_TintColor"),
              Engine::Color(1, 0.5f, 0, 0.4f));
}

TEST_F(EffectTest, SprayFollowsAJetThatFliesLowOverTheSea) {
    Entity& jet = Make(R"({"position": [50, 20, 70], "components": ["PlayerJetComponent", "HealthComponent"]})");
    auto& health = *jet.Get<HealthComponent>();
    health.health = 1;
    Entity& sea = Make(R"({"components": [{"type": "BoxCollider", "size": [1000, 0.1, 1000]}]})");
    sea.SetLayer(int(Layer::Water));
    Entity& spray = Engine::MakeFromTemplate("match/effects/SeaSpray");
    const auto& drops = *spray.Get<Engine::ParticleSystem>();
    for (int i = 0; i < 10; ++i) world.RunFrame(0.02f);
    EXPECT_EQ(spray.Position(), Vector3(50, 0, 70));
    EXPECT_GT(drops.Count(), 5);
    // The first position is too high, and there is no water below the second one.
    for (const Vector3 elsewhere : {Vector3{50, 60, 70}, Vector3{5000, 20, 70}}) {
        jet.SetPosition(elsewhere);
        // 2.4 seconds give the drops already in the air time to die out. Going back to the first
        // position then checks that the spray starts again.
        for (int i = 0; i < 120; ++i) world.RunFrame(0.02f);
        EXPECT_EQ(drops.Count(), 0);
        jet.SetPosition({50, 20, 70});
        for (int i = 0; i < 10; ++i) world.RunFrame(0.02f);
        EXPECT_GT(drops.Count(), 5);
    }
    health.health = 0;
    // One frame has to be enough here: the drops must vanish at once, without the time they get
    // when the jet leaves the water.
    world.RunFrame(0.02f);
    EXPECT_EQ(drops.Count(), 0) << "spray would hide the crash";
}

}  // namespace Stratolance::Match
