/*
 * Scales the look of terrain, props and water with the quality level. The components remember the
 * scene's own values before their first change and evaluate the settings against those, not
 * against the current values, so switching levels back and forth doesn't accumulate. Terrain and
 * props are looked up in the world, while the two water controllers work on what their own entity
 * holds.
 */
#include "match/render/map/MapQuality.h"

#include "engine/world/World.h"
#include "match/render/map/MapProps.h"

namespace Stratolance::Match {

using HarroQualityManager::QualityManager;

const Engine::RegisterComponents<TerrainQualityController, WaterQualityController, MeshWaterQualityController>
    registered;

void TerrainQualityController::Apply(QualityManager& manager) {
    if (!land) {
        land = GetWorld().FindFirst<HarroTerrainRenderer>();
        props = GetWorld().FindFirst<MapProps>();
        if (!land || !props) return;
        lodSettings = land->lodSettings;
        useEnvironmentReflections = land->useEnvironmentReflections;
        useSpecularHighlights = land->useSpecularHighlights;
        enableVegetation = land->enableVegetation;
        propDistance = props->Distance();
    }
    const auto& settings = manager.GetSettings<TerrainQualitySettings>();
    // A reference to the renderer's live settings. The member lodSettings keeps the starting
    // values and must not be written here, or the next level would build on this one.
    HarroTerrainLodSettings& lods = land->lodSettings;
    // Distances are evaluated as floats and cut to whole numbers, so 1000 scaled by 0.7555 would
    // give 755.
    lods.lodStartDist = int(settings.lodStartDistance.Evaluate(float(lodSettings.lodStartDist)));
    lods.lodEndDist = int(settings.lodEndDistance.Evaluate(float(lodSettings.lodEndDist)));
    lods.maxLodLevel = settings.maxLodLevel.Evaluate(lodSettings.maxLodLevel);
    lods.propLodBias = settings.propLodBias.Evaluate(lodSettings.propLodBias);
    land->useEnvironmentReflections = settings.useEnvironmentReflections.Evaluate(useEnvironmentReflections);
    land->useSpecularHighlights = settings.useSpecularHighlights.Evaluate(useSpecularHighlights);
    land->enableVegetation = settings.enableVegetation.Evaluate(enableVegetation);
    // The quality level can reduce the resolution of the height map.
    if (land->terrainAsset) land->terrainAsset->UpdateMaterial();
    land->UpdateSegments(true);
    props->SetDistance(settings.propDistance.Evaluate(propDistance));
}

void WaterQualityController::OnCreate() {
    // Dereferenced without a check: the water renderer must already be on this entity, with its
    // final settings, because they become the starting values.
    const auto& water = *Get<HarroWaterRenderer>();
    useEnvironmentReflections = water.useEnvironmentReflections;
    useSpecularHighlights = water.useSpecularHighlights;
    useTransparency = water.useTransparency;
}

void WaterQualityController::Apply(QualityManager& manager) {
    auto& water = *Get<HarroWaterRenderer>();
    const auto& settings = manager.GetSettings<WaterQualitySettings>();
    water.useEnvironmentReflections = settings.useEnvironmentReflections.Evaluate(useEnvironmentReflections);
    water.useSpecularHighlights = settings.useSpecularHighlights.Evaluate(useSpecularHighlights);
    water.useTransparency = settings.useTransparency.Evaluate(useTransparency);
    water.UpdateSegments(true);
}

void MeshWaterQualityController::Apply(QualityManager& manager) {
    static const Engine::ShaderName ReflectionsOff = "_ENVIRONMENTREFLECTIONS_OFF",
                                    HighlightsOff = "_SPECULARHIGHLIGHTS_OFF";
    // Both keywords switch an effect off, so reading and writing negate them. A material without
    // the keyword starts as true; if the setting then evaluates to false, the keyword is set.
    if (!waterMaterial) {
        waterMaterial = Get<Engine::Renderer>()->SharedMaterial();
        useEnvironmentReflections = !waterMaterial->HasKeyword(ReflectionsOff);
        useSpecularHighlights = !waterMaterial->HasKeyword(HighlightsOff);
    }
    const auto& settings = manager.GetSettings<WaterQualitySettings>();
    waterMaterial->SetKeyword(ReflectionsOff, !settings.useEnvironmentReflections.Evaluate(useEnvironmentReflections));
    waterMaterial->SetKeyword(HighlightsOff, !settings.useSpecularHighlights.Evaluate(useSpecularHighlights));
}

}  // namespace Stratolance::Match
