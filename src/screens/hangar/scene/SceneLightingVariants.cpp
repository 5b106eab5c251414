/*
 * Applies one of several lighting variants to the whole scene, and chooses one by an id or by the
 * player's local hour. Each way of choosing ends in ApplySettings, which checks the index, builds
 * the sky on first use and then replaces the environment and the directional light.
 */
#include "screens/hangar/scene/SceneLightingVariants.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/world/World.h"
#include "match/render/map/Scenery.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<SceneLightingVariants, SetHangarLightingBasedOnTime> registered;
constexpr int SkySide = 512;

}  // namespace

void LightingVariant::Describe(Engine::Fields& fields) {
    fields("name", name)("skybox", skybox)("environment", environment);
    fields("directionalLightColor", directionalLightColor)("intensity", intensity);
    fields("directionalRotationEuler", directionalRotationEuler);
}

void SceneLightingVariants::Describe(Engine::Fields& fields) {
    fields("variants", variants)("directionalLight", directionalLight);
}

void SceneLightingVariants::ApplySettings(int index) {
    if (const auto& forced = *OverwriteIndex; forced && *forced >= 0 && *forced < int(variants.size())) index = *forced;
    // Asking for the current variant again does nothing, so later edits to its values don't show.
    if (index < 0 || index >= int(variants.size()) || index == currentIndex) return;
    currentIndex = index;
    const LightingVariant& variant = variants[size_t(index)];
    skies.resize(variants.size());
    auto& sky = skies[size_t(index)];
    // Skies are kept per variant, so switching back doesn't build the texture again.
    if (!sky) sky = Match::MakeSkyTexture(variant.skybox, SkySide);

    Engine::Environment& environment = Engine::Environment::Current();
    // Replaces the whole environment, backdrop included, so the backdrop has to be set afterwards.
    environment = variant.environment;
    environment.backdrop = Engine::Material::Create("Sky");
    environment.backdrop->Set("_Tex", sky);
    if (!directionalLight) return;
    directionalLight->Owner().SetRotation(Engine::Quaternion::Euler(variant.directionalRotationEuler));
    directionalLight->intensity = variant.intensity;
    directionalLight->color = variant.directionalLightColor;
}

void SceneLightingVariants::ApplyVariantOnRandomSeed(int uuidHash) {
    // Widened to 64 bits because the smallest int has no positive counterpart. With 3 variants, -7
    // gives 7 % 3 = 1.
    if (!variants.empty()) ApplySettings(int(std::abs(int64_t(uuidHash)) % int64_t(variants.size())));
}

void SetHangarLightingBasedOnTime::Describe(Engine::Fields& fields) {
    fields("dayStartHour", dayStartHour)("sunsetStartHour", sunsetStartHour)("nightStartHour", nightStartHour);
}

// By default, hours 5 to 14 are Day, 15 to 17 Sunset, and the rest Night. The result is used as an
// index, so the scene has to list its variants in that order.
int SetHangarLightingBasedOnTime::VariantAt(int hour) const {
    if (hour < dayStartHour || hour >= nightStartHour) return Night;
    return hour < sunsetStartHour ? Day : Sunset;
}

int SetHangarLightingBasedOnTime::GetVariantBasedOnTimeOfDay() const {
    if (EnvPlayerPrefs::IsHangarFirstSession) {
        // Cleared on reading, so a second call already goes by the clock.
        EnvPlayerPrefs::IsHangarFirstSession = false;
        return Day;
    }
    const Engine::Clock& clock = GetWorld().Time();
    return VariantAt((clock.UtcNow() + clock.LocalOffset()).Hour());
}

}  // namespace Stratolance
