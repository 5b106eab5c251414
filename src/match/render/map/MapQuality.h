#pragma once

#include "core/quality/QualityManager.h"
#include "engine/render/Material.h"
#include "engine/world/Ref.h"

namespace Stratolance::Match {

class LandTiles;
class MapProps;

struct TerrainQualitySettings : HarroQualityManager::QualitySettingsContainer {
    static constexpr const char* Name = "TerrainQualitySettings";

    /// In metres: where the land has its coarsest shape, and where trees and rocks appear.
    HarroQualityManager::FloatQualityParameter lodEndDistance, propDistance;

    void Describe(Engine::Fields& fields) { fields("lodEndDistance", lodEndDistance)("propDistance", propDistance); }
};

/// Lets land, trees and rocks below it be as fine as the level of quality allows.
class TerrainQualityController : public HarroQualityManager::QualityController {
private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    Engine::Ref<LandTiles> land;
    Engine::Ref<MapProps> props;
    /// What they were made with.
    float lodEndDistance = 0, propDistance = 0;
};

struct WaterQualitySettings : HarroQualityManager::QualitySettingsContainer {
    static constexpr const char* Name = "WaterQualitySettings";

    HarroQualityManager::BoolQualityParameter useEnvironmentReflections, useSpecularHighlights;

    void Describe(Engine::Fields& fields) {
        fields("useEnvironmentReflections", useEnvironmentReflections)("useSpecularHighlights", useSpecularHighlights);
    }
};

/// Switches what the water beside it mirrors, in the material that all water shares.
class MeshWaterQualityController : public HarroQualityManager::QualityController {
private:
    void Apply(HarroQualityManager::QualityManager& manager) override;

    std::shared_ptr<Engine::Material> waterMaterial;
    bool useEnvironmentReflections = true, useSpecularHighlights = true;
};

}  // namespace Stratolance::Match
