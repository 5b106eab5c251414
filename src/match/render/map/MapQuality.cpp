#include "match/render/map/MapQuality.h"

#include "engine/world/World.h"
#include "match/render/map/LandTiles.h"
#include "match/render/map/MapProps.h"

namespace Stratolance::Match {

using HarroQualityManager::QualityManager;

static const Engine::RegisterComponents<TerrainQualityController, MeshWaterQualityController> registeredMapQuality;

void TerrainQualityController::Apply(QualityManager& manager) {
    if (!land) {
        land = GetWorld().FindFirst<LandTiles>();
        props = GetWorld().FindFirst<MapProps>();
        if (!land || !props) return;
        lodEndDistance = land->LodEndDistance();
        propDistance = props->Distance();
    }
    const auto& settings = manager.GetSettings<TerrainQualitySettings>();
    land->SetLodEndDistance(settings.lodEndDistance.Evaluate(lodEndDistance));
    props->SetDistance(settings.propDistance.Evaluate(propDistance));
}

void MeshWaterQualityController::Apply(QualityManager& manager) {
    static const Engine::ShaderName ReflectionsOff = "_ENVIRONMENTREFLECTIONS_OFF",
                                    HighlightsOff = "_SPECULARHIGHLIGHTS_OFF";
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
