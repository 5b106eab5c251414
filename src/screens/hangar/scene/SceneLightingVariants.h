#pragma once

#include "engine/generate/Sky.h"
#include "engine/render/Lighting.h"
#include "engine/world/World.h"

namespace Stratolance {

/// One way in which a scene can be lit: by day, at sunset, at night.
struct LightingVariant {
    std::string name;
    Engine::SkyRecipe skybox;
    Engine::Environment environment;
    Engine::Color directionalLightColor;
    float intensity = 1;
    /// Degrees.
    Engine::Vector3 directionalRotationEuler;

    void Describe(Engine::Fields& fields);
};

/// Switches all light of its scene at once.
class SceneLightingVariants final : public Engine::Component {
public:
    std::vector<LightingVariant> variants;
    Engine::Ref<Engine::Light> directionalLight;

    /// Shown whatever is asked for, unless it is -1. For developers.
    static inline const Engine::WorldLocal<std::optional<int>> OverwriteIndex;

    /// Nothing happens for a variant that the scene lacks.
    void ApplySettings(int index);
    /// The same id always gets the same one.
    void ApplyVariantOnRandomSeed(int uuidHash);
    int CurrentIndex() const { return currentIndex; }

    void Describe(Engine::Fields& fields) override;

private:
    int currentIndex = -1;
    std::vector<std::shared_ptr<Engine::Texture>> skies;
};

/// Lights the hangar like the player's own hour of the day. The first visit ever is by day.
class SetHangarLightingBasedOnTime final : public Engine::Component {
public:
    enum Variant { Day, Sunset, Night };

    int dayStartHour = 5, sunsetStartHour = 15, nightStartHour = 18;

    int GetVariantBasedOnTimeOfDay() const;
    int VariantAt(int hour) const;
    void SetSceneLightVariant(int variant) { Get<SceneLightingVariants>()->ApplySettings(variant); }

    void Describe(Engine::Fields& fields) override;
    void OnStart() override { SetSceneLightVariant(GetVariantBasedOnTimeOfDay()); }
};

}  // namespace Stratolance
