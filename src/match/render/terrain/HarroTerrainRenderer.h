#pragma once

#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "engine/world/Entity.h"
#include "match/render/terrain/HarroTerrain.h"
#include "match/render/terrain/HarroTerrainLodSettings.h"
#include "match/render/terrain/ProceduralTerrainFeature.h"
#include "match/render/terrain/TerrainDrawer.h"
#include "match/render/terrain/TerrainLightMap.h"
#include "match/render/terrain/TerrainObjectManager.h"

namespace Stratolance::Match {

/// Draws a terrain around its entity, in square segments that get coarser with the distance from the camera.
class HarroTerrainRenderer : public Engine::Component, public ITerrainDrawer {
public:
    std::shared_ptr<HarroTerrain> terrainAsset;
    HarroTerrainLodSettings lodSettings;
    /// Along each side.
    int segments = 16;
    /// Metres around what each segment holds.
    float inflateBounds = 1;
    bool receiveShadows = true, useEnvironmentReflections = true, useSpecularHighlights = true;
    bool enableVegetation = true;
    bool enableShadowProbe = true;
    /// Leaves out segments that lie below a height of the world.
    bool useYClipping = false;
    float yClipThreshold = 0;
    /// Takes the place of what the scene mirrors.
    Engine::Ref<Engine::ReflectionProbe> probeOverride;
    /// The boxes of the segments in the world, row by row.
    std::vector<Engine::Bounds> segmentBounds;

    bool IsEnabled() const override { return IsActiveAndEnabled(); }
    const std::vector<TerrainDrawParams>& GetDrawParams(const Engine::Camera* camera, bool forceLodZero,
                                                        bool forceNoVegetation) override;
    /// Takes over the settings above.
    void UpdateSegments(bool recreateCullingGroup);
    /// What stands on the land.
    TerrainObjectManager& PropManager() { return propManager; }
    /// The box in the world of a part in shares of the terrain. Without a greatest height it reaches to the top.
    Engine::Bounds GetBounds(float x, float z, float dx, float dz, float minY, float maxY);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    struct LodRenderData {
        std::vector<SegmentRenderData> segments;
        Engine::Block propertyBlock;
    };

    void SetupCullingGroup();
    /// For a camera: small pictures show less.
    HarroTerrainLodSettings LodsFor(const Engine::Camera* camera) const;
    void SetupLodRenderData(const Engine::Camera* camera, Engine::Vector3 camPos, bool forceLodZero);

    Engine::VisibilityQuery cullingGroup;
    std::vector<int> visible;
    std::vector<Engine::Vector4> segmentDatas;
    std::vector<LodRenderData> lods;
    std::vector<TerrainDrawParams> drawParams;
    float segmentDepthRange = 0;
    std::unique_ptr<TerrainLightMap> lightMap;
    TerrainObjectManager propManager{*this};
    std::shared_ptr<ProceduralTerrainFeature> feature;
};

}  // namespace Stratolance::Match
