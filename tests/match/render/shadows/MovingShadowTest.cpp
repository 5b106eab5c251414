/*
 * Checks that a MovingShadow darkens the ground where the sunlight through its object ends. A
 * camera looks straight down at the origin, and the brightness of the middle pixel tells whether
 * the shadow lies there. The jet is moved away and back, and at last its shadow is disabled, each
 * time with a new frame before the measurement.
 */
#include "match/render/shadows/MovingShadow.h"

#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"
#include "engine/render/PictureFile.h"
#include "engine/world/World.h"

using namespace Stratolance::Match;
using Engine::Vector3;

TEST(MovingShadow, FallsInTheDirectionOfTheSunlight) {
    Engine::World world{{.content = "content"}};
    Engine::GraphicsDevice::OpenOffscreen(world, 64, 64);
    Engine::Entity& sun = Engine::Entity::Create("Sun");
    // The light casts no shadows itself, so that darkness on the ground can come only from the
    // MovingShadow.
    sun.Add<Engine::Light>().castShadows = false;
    sun.SetRotation(Engine::Quaternion::LookRotation(Vector3{1, -1, 0}));
    const auto grey = Engine::Material::Create("Lit");  // A white surface would glow into the shadow.
    grey->Set("_BaseColor", Engine::Color{0.5f, 0.5f, 0.5f, 1});
    const auto box = [&](const char* name, Vector3 place, Vector3 size) -> Engine::Entity& {
        Engine::Entity& entity = Engine::Entity::Create(name);
        entity.SetPosition(place);
        entity.SetLocalScale(size);
        auto& renderer = entity.Add<Engine::MeshRenderer>();
        renderer.mesh = Engine::Mesh::Cube();
        renderer.SetSharedMaterial(grey);
        return entity;
    };
    // The centre is at -1 and the height is 2, so the ground's surface lies at y = 0.
    box("Ground", {0, -1, 0}, {2000, 2, 2000}).Add<Engine::BoxCollider>().SetSize({1, 1, 1});
    // Light falls along (1, -1, 0), so from (-100, 100, 0) it reaches the ground at the origin.
    // The jet itself is above the camera and out of its view.
    Engine::Entity& jet = box("Jet", {-100, 100, 0}, {20, 4, 20});
    auto& shadow = jet.Add<MovingShadow>();
    shadow.shape = jet.Get<Engine::MeshRenderer>();
    Engine::Entity& eye = Engine::Entity::Create("Camera");
    eye.SetPlace({0, 80, 0}, Engine::Quaternion::Euler(90, 0, 0));
    eye.Add<Engine::Camera>();

    const auto brightness = [&] {
        world.RunFrame(0);
        return Engine::UnpackColor(Engine::TakeScreenshot().At(32, 32)).g;
    };
    const float shaded = brightness();
    // The shadow now falls around x = -60. It reaches about 12 to each side and no longer touches
    // the origin.
    jet.SetPosition({-160, 100, 0});
    EXPECT_GT(brightness(), shaded + 0.1f) << "the shadow has moved on";
    jet.SetPosition({-100, 100, 0});
    EXPECT_NEAR(brightness(), shaded, 0.02f);
    shadow.SetEnabled(false);
    EXPECT_GT(brightness(), shaded + 0.1f);
}
