/*
 * Builds a flat glow mesh, a square for the disc or a fan of thin triangles for the rays, and
 * draws it with an additive particle material. Shape is read once, on creation, while brightness
 * and spin are applied again each frame, so animating those two takes effect at once.
 */
#include "screens/lootbox/StageLight.h"

#include <cmath>

#include "engine/generate/MeshBuilder.h"
#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<StageLight> registered;
constexpr int RayCount = 14;

std::shared_ptr<Engine::Mesh> LightDisc() {
    Engine::MeshBuilder disc;
    disc.Quad({{-1, 1, 0}, {0, 1}}, {{1, 1, 0}, {1, 1}}, {{1, -1, 0}, {1, 0}}, {{-1, -1, 0}, {0, 0}});
    return disc.Finish();
}

/// The shader fades out from the centre of the texture and from the middle of its height. With these texture
/// coordinates the rays are soft on all sides.
std::shared_ptr<Engine::Mesh> LightRays() {
    Engine::MeshBuilder rays;
    for (int ray = 0; ray < RayCount; ++ray) {
        // With 14 rays the middles are about 0.45 radians apart. Even a wide ray beside a narrow
        // one covers only 0.16 + 0.09 = 0.25 of that, so gaps remain.
        const float middle = 2 * Engine::Pi * float(ray) / RayCount;
        const float half = ray % 3 == 0 ? 0.16f : 0.09f;
        const auto rim = [&](float angle) { return Engine::Vector3{std::cos(angle), std::sin(angle), 0}; };
        rays.Triangle({{}, {0.5f, 0.5f}}, {rim(middle + half), {1, 1}}, {rim(middle), {1, 0.5f}});
        rays.Triangle({{}, {0.5f, 0.5f}}, {rim(middle), {1, 0.5f}}, {rim(middle - half), {1, 0}});
    }
    return rays.Finish();
}
}  // namespace

void StageLight::Describe(Engine::Fields& fields) {
    fields("shape", shape)("brightness", brightness)("spin", spin)("color", color);
}

void StageLight::OnCreate() {
    light = &Owner().Add<Engine::MeshRenderer>();
    light->mesh = shape == Shape::Rays ? LightRays() : LightDisc();
    light->castShadows = false;
    auto material = Engine::Material::Create("Particle");
    material->SetKeyword("_DISC", true);
    if (shape == Shape::Rays) material->SetKeyword("_RIBBON", true);
    material->Set("_DstBlend", 1.0f);  // additive blending
    material->Set("_Softness", 0.01f);
    material->Set("_Brightness", brightness);
    light->SetSharedMaterial(std::move(material));
    // SetColor writes through light to its material, so both must be in place before this call.
    SetColor(color);
}

void StageLight::SetColor(Engine::Color value) {
    color = value;
    light->OwnMaterial().Set("_TintColor", color);
}

void StageLight::OnFrame() {
    // Timelines change only the field, so it has to be copied to the material each frame.
    light->OwnMaterial().Set("_Brightness", brightness);
    if (spin != 0)
        Owner().SetLocalRotation(Owner().LocalRotation() *
                                 Engine::Quaternion::Euler({0, 0, spin * GetWorld().Time().Delta()}));
}

}  // namespace Stratolance
