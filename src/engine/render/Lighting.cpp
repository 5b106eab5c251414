/*
 * Supplies a scene's light: the sun, the ambient light and the cube texture for reflections.
 * Lights join their world's RenderScene list while they are enabled, and Sun takes the front of
 * the current world's list. ProbeAt turns the environment's ambient colours into spherical
 * harmonics.
 */
#include "engine/render/Lighting.h"

#include "engine/render/RenderScene.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Light, SceneEnvironment, ReflectionProbe> registered;
}

Color ToLinear(Color color) {
    // Approximates the sRGB curve with a power, so 0.5 becomes about 0.22. Negative values are
    // raised to 0 first, because their fractional power would be NaN.
    auto channel = [](float value) { return std::pow(std::max(value, 0.0f), 2.2f); };
    return {channel(color.r), channel(color.g), channel(color.b), color.a};
}

Light* Light::Sun() {
    auto& lights = RenderScene::Current().lights;
    return lights.empty() ? nullptr : lights.front();
}

void Light::Describe(Fields& fields) {
    fields("color", color)("intensity", intensity)("castShadows", castShadows);
}
void Light::OnEnable() {
    RenderScene::Of(GetWorld()).lights.push_back(this);
}
void Light::OnDisable() {
    // Keeps the order of the others, so the light that was enabled next becomes the sun.
    std::erase(RenderScene::Of(GetWorld()).lights, this);
}

Environment& Environment::Current() {
    return RenderScene::Current().environment;
}

ProbeLight Environment::ProbeAt(Vector3) const {
    // There are no measured light probes, so every point gets the same light: exactly the three colours from above, the
    // sides and below.
    bool one = ambientMode == AmbientMode::OneColor;
    Color up = ToLinear(sky), side = ToLinear(equator), down = ToLinear(ground);
    auto channel = [&](float up, float side, float down) {
        std::array<float, 9> light{};
        // On the unit sphere, the terms below add up to side + (up - down) / 2 · y + bend · y².
        // With up 0.8, side 0.5 and down 0.4, bend is 0.1, which gives 0.8 at y = 1, 0.5 at y = 0
        // and 0.4 at y = -1, before the intensity.
        float bend = one ? 0 : (up + down) / 2 - side;  // coefficient of y²
        light[0] = ambientIntensity * (one ? up : side + bend / 3);
        light[1] = ambientIntensity * (one ? 0 : (up - down) / 2);
        light[6] = -ambientIntensity * bend / 6;
        light[8] = -ambientIntensity * bend / 2;
        return light;
    };
    return {channel(up.r, side.r, down.r), channel(up.g, side.g, down.g), channel(up.b, side.b, down.b)};
}

std::shared_ptr<Texture> Environment::ReflectionCube() const {
    static const ShaderName Tex = "_Tex";
    if (reflection) return reflection;
    auto texture = backdrop ? backdrop->GetTexture(Tex) : nullptr;
    // A backdrop texture that isn't a cube counts as no reflection.
    return texture && texture->Options().cube ? texture : nullptr;
}

void Environment::Describe(Fields& fields) {
    fields("backdrop", backdrop)("reflection", reflection)("ambientMode", ambientMode)("sky", sky)("equator", equator)(
        "ground", ground)("ambientIntensity", ambientIntensity)("reflectionIntensity", reflectionIntensity)("fog", fog)(
        "fogColor", fogColor)("fogStart", fogStart)("fogEnd", fogEnd);
}

void SceneEnvironment::Describe(Fields& fields) {
    environment.Describe(fields);
}
void ReflectionProbe::Describe(Fields& fields) {
    fields("texture", texture);
}

}  // namespace Engine
