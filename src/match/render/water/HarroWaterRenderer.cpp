/*
 * Draws a rectangle of water in segments whose level of detail depends on the camera's position.
 * UpdateSegments prepares the segments, their bounding spheres and the levels. For each camera,
 * GetDrawParams lets SetupLodRenderData sort the visible segments into lods and returns one draw
 * call for each level in use. HeightFoam also gives the water material the shape of a terrain, and
 * GenericHeightFoam does the same for the material of another renderer.
 */
#include "match/render/water/HarroWaterRenderer.h"

#include <cmath>

#include "match/render/terrain/HarroTerrainHeightmap.h"
#include "match/render/terrain/LightProbeUtility.h"

namespace Stratolance::Match {

using Engine::ShaderName, Engine::Vector3, Engine::Vector4;

const Engine::RegisterComponents<HarroWaterRenderer, GenericHeightFoam> registered;

/// Draws water just before other transparent objects. A world has at most one, which lives as long as any water.
class ProceduralWaterFeature : public Engine::Feature {
public:
    static std::shared_ptr<ProceduralWaterFeature> Shared() {
        static const Engine::WorldLocal<std::weak_ptr<ProceduralWaterFeature>> shared;
        // The world keeps only a weak reference, so the feature ends when the last water drops it
        // in OnDisable. The next water then makes a new one.
        auto feature = shared->lock();
        if (!feature) *shared = feature = std::make_shared<ProceduralWaterFeature>();
        return feature;
    }
    void AddPasses(Engine::CameraFrame& frame) override { frame.Enqueue(waterPass); }

private:
    ProceduralTerrainRenderPass<HarroWaterRenderer> waterPass{"Render Water", Engine::FramePoint::BeforeTransparent,
                                                              ProceduralTerrainFeature::RequiresMaliWorkaround()};
};

void HarroWaterRenderer::Describe(Engine::Fields& fields) {
    fields("size", size)("resolution", resolution)("waterMaterial", waterMaterial);
    fields("heightFoamTerrain", heightFoamTerrain)("lodSettings", lodSettings)("segments", segments);
    fields("useTransparency", useTransparency)("receiveShadows", receiveShadows);
    fields("useEnvironmentReflections", useEnvironmentReflections)("useSpecularHighlights", useSpecularHighlights);
    fields("useReliefReflections", useReliefReflections);
}

void HarroWaterRenderer::OnEnable() {
    // Comes before the registration, so that the levels and segments exist when the water is first
    // drawn.
    UpdateSegments(true);
    feature = ProceduralWaterFeature::Shared();
    ObjectManager<HarroWaterRenderer>::Instance().Register(*this);
}

void HarroWaterRenderer::OnStart() {
    if (!waterMaterial) return;
    // Keywords and textures are set before WarmUp, so that it gets the material in the state in
    // which it is drawn.
    SetupQuality();
    HeightFoam::SetupHeightFoam(*waterMaterial, heightFoamTerrain.Get());
    WarmUp(waterMaterial);
}

void HarroWaterRenderer::OnDisable() {
    ObjectManager<HarroWaterRenderer>::Instance().Unregister(*this);
    feature = nullptr;
}

void HarroWaterRenderer::UpdateSegments(bool recreateCullingGroup) {
    if (!waterMaterial) return;
    segments = std::max(segments, 1);
    lodSettings.ClampSettings(resolution, segments);
    const float share = 1 / float(segments);
    // Length of a segment's diagonal: a size of 100 by 100 with 4 segments gives about 35.4. It is
    // also the radius of the spheres, twice the distance from a segment's middle to its corner, so
    // without scaling a sphere encloses its flat segment with room to spare.
    segmentDepthRange = std::hypot(size.x, size.z) * share;
    // Invalidates the pointers to segments and blocks in the list that GetDrawParams returned
    // before.
    lods.assign(size_t(lodSettings.CurrentLodLevels()), {});
    segmentDatas.clear();
    if (recreateCullingGroup) cullingGroup.spheres.clear();
    for (int row = 0; row < segments; ++row) {
        for (int column = 0; column < segments; ++column) {
            const float x = float(column) * share, z = float(row) * share;
            segmentDatas.push_back({x, z, share, share});
            // Without recreateCullingGroup the spheres keep their old number and world positions.
            // Pass true if segments, size or the entity's position has changed, because a sphere's
            // index must also be its segment's index.
            if (!recreateCullingGroup) continue;
            const Vector3 middle{(x + share / 2 - 0.5f) * size.x, 0, (z + share / 2 - 0.5f) * size.z};
            cullingGroup.spheres.push_back({TransformPoint(Owner().LocalToWorld(), middle), segmentDepthRange});
        }
    }
    waterMaterial->Set(ShaderProps::LODData, lodSettings.LodData());
    waterMaterial->Set(ShaderProps::LODRange, lodSettings.lodRange);
    waterMaterial->SetKeyword(ShaderProps::ProceduralKeyword, true);
    waterMaterial->Set(ShaderProps::BoxSize, Vector4{size.x, size.y, size.z, 0});
}

void HarroWaterRenderer::SetupLodRenderData(const Engine::Camera& camera) {
    for (LodRenderData& lod : lods) lod.segments.clear();
    const Vector3 eye = camera.Owner().Position();
    waterMaterial->Set(ShaderProps::CameraPos, Vector4{eye.x, eye.y, eye.z, 0});
    cullingGroup.Find(camera, visible);
    const bool needsDepth = ProceduralTerrainFeature::RequiresMaliWorkaround();
    const Engine::Matrix4 view = needsDepth ? camera.View() : Engine::Matrix4();
    for (int index : visible) {
        const Vector3 center = cullingGroup.spheres[size_t(index)].center;
        const float depth = needsDepth ? TransformPoint(view, center).z : 0;
        const int lod = lodSettings.LodForPoint(center, eye);
        lods[size_t(lod)].segments.push_back({segmentDatas[size_t(index)], depth});
    }
}

void HarroWaterRenderer::SetupQuality() {
    static const ShaderName SrcBlend = "_SrcBlend", DstBlend = "_DstBlend", ReliefReflections = "_REFLECTION";
    using Engine::BlendFactor;
    // Transparent water is mixed with the background by its alpha. One and Zero replace the
    // background entirely.
    waterMaterial->Set(SrcBlend, int(useTransparency ? BlendFactor::SourceAlpha : BlendFactor::One));
    waterMaterial->Set(DstBlend, int(useTransparency ? BlendFactor::OneMinusSourceAlpha : BlendFactor::Zero));
    waterMaterial->SetKeyword(ShaderProps::ReceiveShadowsOffKeyword, !receiveShadows);
    waterMaterial->SetKeyword(ShaderProps::EnvReflectionsOffKeyword, !useEnvironmentReflections);
    waterMaterial->SetKeyword(ShaderProps::SpecularOffKeyword, !useSpecularHighlights);
    waterMaterial->SetKeyword(ReliefReflections, useReliefReflections);
}

const std::vector<TerrainDrawParams>& HarroWaterRenderer::GetDrawParams(const Engine::Camera* camera, bool, bool) {
    static const ShaderName Reflection = "_Reflection";
    drawParams.clear();
    // A null camera asks for shadow casters, so water casts no shadows.
    if (!waterMaterial || !camera) return drawParams;
    SetupLodRenderData(*camera);
    // Repeated for each camera, so that changed settings and a changed foam terrain take effect
    // without another call.
    SetupQuality();
    HeightFoam::SetupHeightFoam(*waterMaterial, heightFoamTerrain.Get());
    const int maxLod = HarroTerrainLodSettings::GetMaxLod(resolution, segments);
    // An override without a texture counts as no override.
    const auto cubemap =
        probeOverride && probeOverride->texture ? probeOverride->texture : LightProbeUtility::GetSceneCubemap();
    for (size_t i = 0; i < lods.size(); ++i) {
        if (lods[i].segments.empty()) continue;
        // The division comes before the shift: a resolution of 256 with 8 segments at lod 2 gives
        // 32 >> 2 = 8 cells per side, hence 384 elements. Levels above maxLod keep the grid of
        // maxLod, and side never falls below 1.
        const int lod = std::min(int(i), maxLod), side = std::max(resolution / segments >> lod, 1);
        Engine::Block& block = lods[i].propertyBlock;
        block.Set(ShaderProps::Resolution, side);
        block.Set(ShaderProps::ResolutionInv, 1 / float(side));
        block.Set(ShaderProps::VertCount, 6 * side * side);
        block.Set(ShaderProps::CurrentLod, lod);
        LightProbeUtility::SetSHCoefficients(Owner().Position(), block);
        if (cubemap) block.Set(Reflection, cubemap);
        drawParams.push_back({&lods[i].segments, waterMaterial, Owner().LocalToWorld(), 6 * side * side, &block,
                              Owner().Layer(), segmentDepthRange, true, 0});
    }
    return drawParams;
}

void HeightFoam::SetupHeightFoam(Engine::Material& material, const HarroTerrainRenderer* terrain) {
    static const ShaderName FoamFromHeightKeyword = "_FOAM_FROM_HEIGHT", TerrainTransform = "_terrainTransform",
                            TerrainInverseTransform = "_terrainInvTransform", TerrainBoxSize = "_terrainBoxSize";
    const HarroTerrain* asset = terrain ? terrain->terrainAsset.get() : nullptr;
    // Without a terrain or its asset, only the keyword is cleared. The other parameters keep their
    // old values.
    material.SetKeyword(FoamFromHeightKeyword, asset != nullptr);
    if (!asset) return;
    const Engine::Matrix4& place = terrain->Owner().LocalToWorld();
    const auto side = float(asset->Resolution());
    material.Set(ShaderProps::HeightMap, asset->heightMap);
    material.Set(TerrainTransform, place);
    material.Set(TerrainInverseTransform, Inverse(place));
    material.Set(TerrainBoxSize, Vector4{asset->size.x, asset->size.y, asset->size.z, 0});
    material.Set(ShaderProps::NormalMap, asset->normalMap);
    material.Set(ShaderProps::AmbientLight, Engine::Environment::Current().sky);
    material.Set(ShaderProps::TexelSize, Vector4{1 / side, 1 / side, side, side});
    HarroTerrainHeightmap::EnableRG16Decode(material, false);
}

// Sets everything again on each call, so a replaced material, terrain or asset is picked up.
void GenericHeightFoam::OnFrame() {
    const auto material = targetRenderer ? targetRenderer->SharedMaterial() : nullptr;
    if (material) HeightFoam::SetupHeightFoam(*material, terrain.Get());
}

}  // namespace Stratolance::Match
