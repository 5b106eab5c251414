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

/// Draws a terrain around its entity, in square segments that get coarser with distance.
class HarroTerrainRenderer : public Engine::Component, public ITerrainDrawer {
public:
    std::shared_ptr<HarroTerrain> terrainAsset;
    HarroTerrainLodSettings lodSettings;
    /// Number of segments along each side.
    int segments = 16;
    /// Margin in metres around each segment's bounds.
    float inflateBounds = 1;
    bool receiveShadows = true, useEnvironmentReflections = true, useSpecularHighlights = true;
    bool enableVegetation = true;
    bool enableShadowProbe = true;
    /// Skips segments that are entirely below yClipThreshold, in world height.
    bool useYClipping = false;
    float yClipThreshold = 0;
    /// If set, its reflections replace those of the scene.
    Engine::Ref<Engine::ReflectionProbe> probeOverride;
    /// Bounds of the segments in world space, row by row.
    std::vector<Engine::Bounds> segmentBounds;

    bool IsEnabled() const override { return IsActiveAndEnabled(); }
    const std::vector<TerrainDrawParams>& GetDrawParams(const Engine::Camera* camera, bool forceLodZero,
                                                        bool forceNoVegetation) override;
    /// Applies changes of the fields above. Pass true if segmentBounds or inflateBounds have changed.
    void UpdateSegments(bool recreateCullingGroup);
    /// Manages the objects that stand on the terrain.
    TerrainObjectManager& PropManager() { return propManager; }
    /// Returns the world bounds of a part of the terrain. Position and size are fractions of the terrain's side,
    /// heights are in metres. If maxY is negative, the terrain's full height is used.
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
    /// Returns the settings for a camera. Cameras that draw small textures get less detail.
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
