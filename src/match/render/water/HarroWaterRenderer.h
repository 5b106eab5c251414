#pragma once

#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "match/render/terrain/HarroTerrainRenderer.h"

namespace Stratolance::Match {

/// Draws flat water around its entity in square segments, as land is drawn.
class HarroWaterRenderer : public Engine::Component, public ITerrainDrawer {
public:
    /// Of the water's box. The surface lies at the entity's height.
    Engine::Vector3 size{100, 10, 100};
    /// Squares along each side of the whole at the finest level.
    int resolution = 64;
    std::shared_ptr<Engine::Material> waterMaterial;
    /// The land on whose shores there is foam.
    Engine::Ref<HarroTerrainRenderer> heightFoamTerrain;
    HarroTerrainLodSettings lodSettings;
    /// Along each side.
    int segments = 16;
    /// Takes the place of what the scene mirrors.
    Engine::Ref<Engine::ReflectionProbe> probeOverride;
    bool useTransparency = true, receiveShadows = true, useEnvironmentReflections = true, useSpecularHighlights = true;
    bool useReliefReflections = false;

    bool IsEnabled() const override { return IsActiveAndEnabled(); }
    /// Needs a camera.
    const std::vector<TerrainDrawParams>& GetDrawParams(const Engine::Camera* camera, bool forceLodZero,
                                                        bool forceNoVegetation) override;
    /// Takes over the settings above.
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
    /// Tells a material for water where the shores of a terrain are; without one there is no foam.
    static void SetupHeightFoam(Engine::Material& material, const HarroTerrainRenderer* terrain);
};

/// Brings that foam to water that is an ordinary mesh.
class GenericHeightFoam : public Engine::Component {
public:
    Engine::Ref<HarroTerrainRenderer> terrain;
    Engine::Ref<Engine::MeshRenderer> targetRenderer;

    void Describe(Engine::Fields& fields) override { fields("terrain", terrain)("targetRenderer", targetRenderer); }
    void OnFrame() override;
};

}  // namespace Stratolance::Match
