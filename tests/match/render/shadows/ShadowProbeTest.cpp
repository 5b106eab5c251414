/*
 * Checks the shadow probe and the service that runs callbacks for named command lists. The
 * service's test records the order of the calls as a string of letters. The probe is tested by the
 * box it computes for a given light direction, and by the brightness of a floor under a roof
 * before, during and after the time it is active.
 */
#include "match/render/shadows/ShadowProbe.h"

#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"

using namespace Stratolance::Match;
using Engine::Vector3;

TEST(CommandBufferService, RunsAllCallbacksAgainWhenOneIsAddedOrRemoved) {
    Engine::World world;
    std::string calls;
    auto callback = [&](std::string name) {
        return [&calls, name](const std::string&, Engine::CommandList&) { calls += name; };
    };
    auto first = CommandBufferService::Register(
        "list", {.initialize = callback("i"), .load = callback("l"), .render = callback("r")});
    // Callbacks run by stage: initialize, then load, then render.
    EXPECT_EQ(calls, "ilr");
    calls.clear();
    auto second = CommandBufferService::Register("list", {.load = callback("L")});
    // Within a stage, they run in the order of registration, so both loads come before the first
    // one's render.
    EXPECT_EQ(calls, "ilLr");
    calls.clear();
    // Assigning an empty registration ends the first one, which runs the remaining callbacks
    // again.
    first = {};
    EXPECT_EQ(calls, "L");
    calls.clear();
    CommandBufferService::Update("list");
    // A name without callbacks is accepted and runs nothing.
    CommandBufferService::Update("unknown");
    EXPECT_EQ(calls, "L");
}

TEST(ShadowProbe, FitsItsBoxAroundACubeLitFromAbove) {
    const auto turned =
        Engine::Matrix4::Transform({3, 4, 5}, Engine::Quaternion::AngleAxis(30, Vector3::Up), {2, 2, 2});
    const auto box = ShadowProbe::GetBestFitDirectionAlignedBox(turned, {0, -3, 0});
    EXPECT_LT(Distance(box.position, {3, 4, 5}), 1e-4f);
    // The scale holds half of each side: the cube's sides are 2 long, so it is 1. This needs a box
    // turned by the same 30°; an unturned one would need cos 30° + sin 30°, about 1.37.
    EXPECT_LT(Distance(box.scale, Vector3::One), 1e-4f);
    EXPECT_LT(Distance(box.rotation * Vector3::Forward, {0, -1, 0}), 1e-4f);
}

/// A roof casts its shadow on the floor until the probe is destroyed.
TEST(ShadowProbe, ShadesObjectsBehindOthers) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 64);
    Engine::Entity& eye = Engine::Entity::Create("Camera");
    // Looking down by 12.5° from a height of 1, the middle of the picture shows the floor close to
    // the origin, beneath the roof.
    eye.SetPlace({0, 1, -9}, Engine::Quaternion::AngleAxis(12.5f, Vector3::Right));
    eye.Add<Engine::Camera>();
    Engine::Entity& sun = Engine::Entity::Create("Sun");
    sun.SetRotation(Engine::Quaternion::LookRotation({0.1f, -1, 0.1f}));
    auto& light = sun.Add<Engine::Light>();
    light.castShadows = false;  // Disables the shadows of moving objects, which the probe doesn't use.
    for (float height : {-1.0f, 4.0f}) {
        Engine::Entity& plate = Engine::Entity::Create("Plate");
        plate.SetPosition({0, height, 0});
        plate.SetLocalScale({height < 0 ? 20.0f : 6.0f, 0.1f, height < 0 ? 20.0f : 6.0f});
        auto& renderer = plate.Add<Engine::MeshRenderer>();
        renderer.mesh = Engine::Mesh::Cube();
        renderer.SetSharedMaterial(Engine::Material::Create("Lit"));
    }
    auto brightness = [&] {
        world.RunFrame(0);
        return Engine::UnpackColor(Engine::TakeScreenshot().At(32, 32)).g;
    };
    brightness();  // Objects appear in their second frame.
    const float lit = brightness();
    Engine::Entity& box = Engine::Entity::Create("Probe");
    box.SetLocalScale({24, 12, 24});
    // The probe is added while its entity is inactive, so that it has its sun before it starts.
    box.SetActive(false);
    auto& probe = box.Add<ShadowProbe>();
    probe.sun = &light;
    box.SetActive(true);
    EXPECT_LT(brightness(), lit - 0.1f);

    probe.SetResolution(20);
    // Values above 12 are lowered to it.
    EXPECT_EQ(probe.Resolution(), 12);
    probe.SetResolution(2);
    probe.UpdateShadowProbe();
    // Small values are limited too. The number isn't the width in pixels: 2 gives a map that is 8
    // wide.
    EXPECT_EQ(probe.ShadowMap()->Width(), 8);

    box.SetActive(false);
    EXPECT_NEAR(brightness(), lit, 0.01f);
}
