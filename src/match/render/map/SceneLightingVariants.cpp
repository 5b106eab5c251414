/*
 * Applies a lighting variant in two stages. Environment, sun, reflections and water change at
 * once, while a routine updates clouds and shadows in later frames. The current index links both
 * stages, so the routine follows the latest choice. Sky textures are made when a variant is first
 * shown and then kept by index.
 */
#include "match/render/map/SceneLightingVariants.h"

#include "match/render/map/Scenery.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<SceneLightingVariants> registered;

void LightingVariant::Describe(Engine::Fields& fields) {
    fields("name", name)("skybox", skybox)("environment", environment);
    fields("directionalLightColor", directionalLightColor)("intensity", intensity);
    fields("directionalRotationEuler", directionalRotationEuler)("shadowProbeBias", shadowProbeBias);
    fields("shadowProbeNormalBias", shadowProbeNormalBias)("cloudLighting", cloudLighting);
}

void SceneLightingVariants::Describe(Engine::Fields& fields) {
    fields("variants", variants)("directionalLight", directionalLight)("reflectionProbe", reflectionProbe);
    fields("shadowProbe", shadowProbe)("cloudVolume", cloudVolume)("waterRenderers", waterRenderers);
}

void SceneLightingVariants::ApplySettings(int index) {
    // An override outside the list is ignored: with three variants, 5 or -1 leaves the requested
    // index in force.
    if (const auto& forced = *OverwriteIndex; forced && *forced >= 0 && *forced < int(variants.size())) index = *forced;
    // Applying the current variant again does nothing, even if its values were edited in the
    // meantime.
    if (index < 0 || index >= int(variants.size()) || index == currentIndex) return;
    currentIndex = index;
    const LightingVariant& variant = variants[size_t(index)];
    skies.resize(variants.size());
    auto& sky = skies[size_t(index)];
    if (!sky) sky = MakeSkyTexture(variant.skybox, skySide);

    Engine::Environment& environment = Engine::Environment::Current();
    // The assignment below replaces the whole environment, so the fog distances have to be saved
    // first and put back.
    const float fogStart = environment.fogStart, fogEnd = environment.fogEnd;
    environment = variant.environment;
    environment.fogStart = fogStart;
    environment.fogEnd = fogEnd;
    environment.backdrop = Engine::Material::Create("Sky");
    environment.backdrop->Set("_Tex", sky);
    if (directionalLight) {
        directionalLight->Owner().SetRotation(Engine::Quaternion::Euler(variant.directionalRotationEuler));
        directionalLight->intensity = variant.intensity;
        directionalLight->color = variant.directionalLightColor;
    }
    if (reflectionProbe) reflectionProbe->texture = sky;
    for (auto& water : waterRenderers) {
        if (!water) continue;
        // Starts from the existing block, so that the water's other values survive.
        Engine::Block block = water->GetBlock();
        block.Set("_Reflection", sky);
        water->SetBlock(block);
    }
    StartRoutine(Bake());
}

Engine::Routine SceneLightingVariants::Bake() {
    // Reads currentIndex after each wait, because the variant may have changed again.
    if (cloudVolume) {
        co_await Engine::NextFrame{};
        // Checked again, because the volume may have been destroyed during the wait.
        if (cloudVolume && cloudVolume->data) {
            cloudVolume->data->lighting = variants[size_t(currentIndex)].cloudLighting;
            cloudVolume->UpdateLighting();
        }
    }
    if (shadowProbe) {
        // A second wait puts the shadow update in a later frame than the clouds. Without clouds it
        // happens one frame earlier.
        co_await Engine::NextFrame{};
        if (shadowProbe) {
            const LightingVariant& variant = variants[size_t(currentIndex)];
            shadowProbe->SetBias(variant.shadowProbeBias, variant.shadowProbeNormalBias);
            shadowProbe->UpdateShadowProbe();
        }
    }
}

void SceneLightingVariants::ApplyVariantOnRandomSeed(int uuidHash) {
    // The hash is widened before taking its absolute value, since that of the smallest int doesn't
    // fit an int. For example, -7 with three variants gives index 1.
    if (!variants.empty()) ApplySettings(int(std::abs(int64_t(uuidHash)) % int64_t(variants.size())));
}

}  // namespace Stratolance::Match
