#pragma once

#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

/// Draws flat water around its entity, in square segments that get coarser with distance.
class HarroWaterRenderer : public Engine::Component, public ITerrainDrawer {
public:
    /// Size of the water in metres. The surface is at the entity's height.
    Engine::Vector3 size{100, 10, 100};
    /// Squares along each side of the whole surface, at the finest level of detail.
    int resolution = 64;
    std::shared_ptr<Engine::Material> waterMaterial;
    /// Terrain along whose shores foam is drawn.
    Engine::Ref<HarroTerrainRenderer> heightFoamTerrain;
    HarroTerrainLodSettings lodSettings;
    /// Number of segments along each side.
    int segments = 16;
    /// If set, its reflections replace those of the scene.
    Engine::Ref<Engine::ReflectionProbe> probeOverride;
    bool useTransparency = true, receiveShadows = true, useEnvironmentReflections = true, useSpecularHighlights = true;
    bool useReliefReflections = false;

    bool IsEnabled() const override { return IsActiveAndEnabled(); }
    /// Returns nothing if camera is null, because water casts no shadows.
    const std::vector<TerrainDrawParams>& GetDrawParams(const Engine::Camera* camera, bool forceLodZero,
                                                        bool forceNoVegetation) override;
    /// Applies changes of the fields above. Pass true if the size, the position or the number of segments has changed.
    void UpdateSegments(bool recreateCullingGroup);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    struct LodRenderData {
        std::vector<SegmentRenderData> segments;
        Engine::Block propertyBlock;
    };

    void SetupLodRenderData(const Engine::Camera& camera);
    void SetupQuality();

    Engine::VisibilityQuery cullingGroup;
    std::vector<int> visible;
    std::vector<Engine::Vector4> segmentDatas;
    std::vector<LodRenderData> lods;
    std::vector<TerrainDrawParams> drawParams;
    float segmentDepthRange = 0;
    std::shared_ptr<Engine::Feature> feature;
};

struct HeightFoam {
    /// Gives a water material the shape of the shores, where it draws foam. If terrain is null, there is no foam.
    static void SetupHeightFoam(Engine::Material& material, const HarroTerrainRenderer* terrain);
};

/// Adds shore foam to water that is an ordinary mesh.
class GenericHeightFoam : public Engine::Component {
public:
    Engine::Ref<HarroTerrainRenderer> terrain;
    Engine::Ref<Engine::MeshRenderer> targetRenderer;

    void Describe(Engine::Fields& fields) override { fields("terrain", terrain)("targetRenderer", targetRenderer); }
    void OnFrame() override;
};

}  // namespace Stratolance::Match
