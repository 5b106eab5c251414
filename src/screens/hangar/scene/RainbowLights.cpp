/*
 * Fades the lamps' glow towards a random colour, and picks the next one as soon as the current one
 * is nearly reached. OnCreate has to give the lamps their own material before Show writes to it.
 */
#include "screens/hangar/scene/RainbowLights.h"

#include "engine/world/World.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<RainbowLights> registered;

constexpr float Strength = 2.2f;

/// All arguments are between 0 and 1.
Engine::Color ColorOf(float hue, float saturation, float value) {
    // Converts a hue to one channel. Hue 0 at full saturation gives red |0 - 3| - 1 = 2, clamped
    // to 1, and green |4 - 3| - 1 = 0.
    const auto channel = [&](float shift) {
        const float ramp = Engine::Clamp01(std::abs(Engine::Repeat(hue + shift, 1) * 6 - 3) - 1);
        return value * Engine::Lerp(1, ramp, saturation);
    };
    return {channel(0), channel(2.0f / 3), channel(1.0f / 3), 1};
}
}  // namespace

void RainbowLights::OnCreate() {
    auto& lamps = *Get<Engine::Renderer>();
    floorLightMaterial = std::make_shared<Engine::Material>(*lamps.SharedMaterial());
    lamps.SetSharedMaterial(floorLightMaterial);
    finalTintColor = RandomColor();
    Show();
}

Engine::Color RainbowLights::RandomColor() {
    Engine::Random& random = GetWorld().Randoms();
    return ColorOf(random.Value(), random.Value(), random.Value());
}

void RainbowLights::OnFrame() {
    constexpr float Speed = 2, Near = 0.01f;
    // A frame of 0.05 s covers 10% of the remaining way. The limit of 1 keeps a long frame from
    // overshooting.
    currentTintColor = Lerp(currentTintColor, finalTintColor, std::min(1.0f, Speed * GetWorld().Time().Delta()));
    Show();
    const Engine::Color& now = currentTintColor;
    const Engine::Color& then = finalTintColor;
    const float way = std::max({std::abs(now.r - then.r), std::abs(now.g - then.g), std::abs(now.b - then.b)});
    if (way < Near) finalTintColor = RandomColor();
}

void RainbowLights::Show() {
    floorLightMaterial->Set("_EmissionColor", currentTintColor * Strength);
}

}  // namespace Stratolance
