#pragma once

#include "core/quality/QualityManager.h"
#include "engine/render/Material.h"
#include "engine/world/Ref.h"
#include "match/render/terrain/HarroTerrainRenderer.h"
#include "match/render/water/HarroWaterRenderer.h"

namespace Stratolance::Match {

class MapProps;

struct TerrainQualitySettings : HarroQualityManager::QualitySettingsContainer {
    static constexpr const char* Name = "TerrainQualitySettings";

    HarroQualityManager::FloatQualityParameter lodStartDistance, lodEndDistance;
    HarroQualityManager::IntQualityParameter maxLodLevel, propLodBias;
    HarroQualityManager::BoolQualityParameter useEnvironmentReflections, useSpecularHighlights;
    /// Distance in metres at which trees and rocks appear.
    HarroQualityManager::FloatQualityParameter propDistance;
    HarroQualityManager::BoolQualityParameter enableVegetation;

    void Describe(Engine::Fields& fields) {
        fields("lodStartDistance", lodStartDistance)("lodEndDistance", lodEndDistance)("maxLodLevel", maxLodLevel);
        fields("propLodBias", propLodBias)("useEnvironmentReflections", useEnvironmentReflections);
        fields("useSpecularHighlights", useSpecularHighlights)("propDistance", propDistance);
        fields("enableVegetation", enableVegetation);
    }
};

/// Adapts the terrain and the props of the scene to the quality level.
class TerrainQualityController : public HarroQualityManager::QualityController {
private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    Engine::Ref<HarroTerrainRenderer> land;
    Engine::Ref<MapProps> props;
    /// Values of terrain and props before any quality level was applied.
    HarroTerrainLodSettings lodSettings;
    bool useEnvironmentReflections = true, useSpecularHighlights = true, enableVegetation = true;
    float propDistance = 0;
};

struct WaterQualitySettings : HarroQualityManager::QualitySettingsContainer {
    static constexpr const char* Name = "WaterQualitySettings";

    HarroQualityManager::BoolQualityParameter useEnvironmentReflections, useSpecularHighlights, useTransparency;

    void Describe(Engine::Fields& fields) {
        fields("useEnvironmentReflections", useEnvironmentReflections)("useSpecularHighlights", useSpecularHighlights);
        fields("useTransparency", useTransparency);
    }
};

/// Switches reflections and transparency of the water on its entity according to the quality level.
class WaterQualityController : public HarroQualityManager::QualityController {
public:
    void OnCreate() override;

private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    bool useEnvironmentReflections = true, useSpecularHighlights = true, useTransparency = true;
};

/// Like WaterQualityController, for water that is a mesh. Changes the shared material, and so all water that uses it.
class MeshWaterQualityController : public HarroQualityManager::QualityController {
private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    std::shared_ptr<Engine::Material> waterMaterial;
    bool useEnvironmentReflections = true, useSpecularHighlights = true;
};

}  // namespace Stratolance::Match
