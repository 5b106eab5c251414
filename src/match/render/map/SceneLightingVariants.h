#pragma once

#include "art/Sky.h"
#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "engine/world/Routine.h"
#include "engine/world/World.h"
#include "match/render/clouds/CloudVolume.h"
#include "match/render/shadows/ShadowProbe.h"

namespace Stratolance::Match {

/// One way to light a scene, such as day, sunset or night.
struct LightingVariant {
    std::string name;
    Art::SkyRecipe skybox;
    /// The fog distances in it are ignored, because they depend on the quality level.
    Engine::Environment environment;
    Engine::Color directionalLightColor;
    float intensity = 1;
    /// Direction of the sun, in degrees.
    Engine::Vector3 directionalRotationEuler;
    float shadowProbeBias = -0.08f, shadowProbeNormalBias = -0.16f;
    CloudData::Lighting cloudLighting;

    void Describe(Engine::Fields& fields);
};

/// Switches a scene between its lighting variants.
class SceneLightingVariants final : public Engine::Component {
public:
    std::vector<LightingVariant> variants;
    Engine::Ref<Engine::Light> directionalLight;
    // Optional objects that are updated with the light.
    Engine::Ref<Engine::ReflectionProbe> reflectionProbe;
    Engine::Ref<ShadowProbe> shadowProbe;
    Engine::Ref<CloudVolume> cloudVolume;
    /// Water surfaces, which reflect the sky.
    std::vector<Engine::Ref<Engine::MeshRenderer>> waterRenderers;
    /// Side of each of the sky's six faces, in pixels.
    int skySide = 512;

    /// Developer option: always shows the variant with this index. Empty or -1 for no effect.
    static inline const Engine::WorldLocal<std::optional<int>> OverwriteIndex;

    /// Switches to a variant. Does nothing if it doesn't exist. Clouds and shadows are updated over the next frames.
    void ApplySettings(int index);
    /// Chooses a variant by a hash. The same hash always gives the same variant.
    void ApplyVariantOnRandomSeed(int uuidHash);
    int CurrentIndex() const { return currentIndex; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Routine Bake();

    int currentIndex = -1;
    std::vector<std::shared_ptr<Engine::Texture>> skies;
};

}  // namespace Stratolance::Match
