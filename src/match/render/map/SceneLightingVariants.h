#pragma once

#include "art/Sky.h"
#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "engine/world/Routine.h"
#include "engine/world/World.h"
#include "match/render/clouds/CloudVolume.h"
#include "match/render/shadows/ShadowProbe.h"

namespace Stratolance::Match {

/// One way in which a scene can be lit: by day, at sunset, at night.
struct LightingVariant {
    std::string name;
    Art::SkyRecipe skybox;
    /// How far one sees in the fog is no part of it: that belongs to the level of quality.
    Engine::Environment environment;
    Engine::Color directionalLightColor;
    float intensity = 1;
    /// Degrees.
    Engine::Vector3 directionalRotationEuler;
    float shadowProbeBias = -0.08f, shadowProbeNormalBias = -0.16f;
    CloudData::Lighting cloudLighting;

    void Describe(Engine::Fields& fields);
};

/// Switches all light of its scene at once.
class SceneLightingVariants final : public Engine::Component {
public:
    std::vector<LightingVariant> variants;
    Engine::Ref<Engine::Light> directionalLight;
    // What else has to follow, where a scene has it.
    Engine::Ref<Engine::ReflectionProbe> reflectionProbe;
    Engine::Ref<ShadowProbe> shadowProbe;
    Engine::Ref<CloudVolume> cloudVolume;
    /// They mirror the sky.
    std::vector<Engine::Ref<Engine::MeshRenderer>> waterRenderers;
    /// Of the six pictures of each sky.
    int skySide = 512;

    /// Shown whatever is asked for, unless it is -1. For developers.
    static inline const Engine::WorldLocal<std::optional<int>> OverwriteIndex;

    /// Nothing happens for a variant that the scene lacks. Clouds and shadows follow in the next frames.
    void ApplySettings(int index);
    /// The same id always gets the same one.
    void ApplyVariantOnRandomSeed(int uuidHash);
    int CurrentIndex() const { return currentIndex; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Routine Bake();

    int currentIndex = -1;
    std::vector<std::shared_ptr<Engine::Texture>> skies;
};

}  // namespace Stratolance::Match
