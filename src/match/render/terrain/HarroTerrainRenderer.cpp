/*
 * Splits a terrain into a square grid of segments and turns it, on request, into a list of draw
 * calls: one for each level of detail in use, then the same again for each vegetation layer.
 * UpdateSegments prepares the grid and a LodRenderData per level. GetDrawParams lets
 * SetupLodRenderData distribute the visible segments among these levels and then fills in the
 * shader parameters of each. The returned entries point into these members, so they must be used
 * before the next call or update. A null camera stands for the shadow map, for which there is no
 * view culling and the land is drawn coarser.
 */
#include "match/render/terrain/HarroTerrainRenderer.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "match/render/terrain/HarroTerrainShadows.h"
#include "match/render/terrain/IndexBufferGen.h"
#include "match/render/terrain/LightProbeUtility.h"

namespace Stratolance::Match {

using Engine::Vector3, Engine::Vector4;

const Engine::RegisterComponents<HarroTerrainRenderer> registered;

/// Level of detail for shadows. The shadow map of a whole map shows nothing finer, and drawing it takes loading time.
static constexpr int ShadowLod = 1;

/// Tests the box itself, because the sphere around it extends far beyond flat land.
static bool Shows(const Engine::Frustum& frustum, const Engine::Bounds& box, float inflated) {
    // The box is outside if it lies entirely behind one plane. Its reach is half its thickness
    // along the plane's normal: extents (8, 2, 8) and normal (0.6, 0.8, 0) give 4.8 + 1.6 = 6.4,
    // so with a margin of 1 the centre may be up to 7.4 behind the plane. A box near a corner of
    // the frustum can pass although it is outside, which costs a draw but leaves no hole.
    return std::ranges::all_of(frustum.planes, [&](const Engine::Plane& plane) {
        const Vector3 n = plane.normal, e = box.extents;
        const float reach = std::abs(n.x) * e.x + std::abs(n.y) * e.y + std::abs(n.z) * e.z;
        return plane.DistanceTo(box.center) >= -reach - inflated;
    });
}

void HarroTerrainRenderer::Describe(Engine::Fields& fields) {
    fields("lodSettings", lodSettings)("segments", segments)("inflateBounds", inflateBounds);
    fields("receiveShadows", receiveShadows)("useEnvironmentReflections", useEnvironmentReflections);
    fields("useSpecularHighlights", useSpecularHighlights)("enableVegetation", enableVegetation);
    fields("enableShadowProbe", enableShadowProbe)("useYClipping", useYClipping)("yClipThreshold", yClipThreshold);
}

void HarroTerrainRenderer::OnEnable() {
    // Comes first, so that the levels and the grid exist before the render pass or the shadow
    // probe can ask for draw calls.
    UpdateSegments(true);
    feature = ProceduralTerrainFeature::Shared();
    ObjectManager<HarroTerrainRenderer>::Instance().Register(*this);
    lightMap = std::make_unique<TerrainLightMap>();
    if (enableShadowProbe) HarroTerrainShadows::SetupTerrainShadowProbe(*this);
}

void HarroTerrainRenderer::OnStart() {
    if (!terrainAsset || !terrainAsset->Material()) return;
    // Uses the same settings as GetDrawParams, so that the warm-up draws the material in the state
    // that later frames need.
    terrainAsset->SetupQuality(receiveShadows, useEnvironmentReflections, useSpecularHighlights);
    WarmUp(terrainAsset->Material());
}

void HarroTerrainRenderer::OnDisable() {
    ObjectManager<HarroTerrainRenderer>::Instance().Unregister(*this);
    // Runs even if enableShadowProbe is false now, because the field may have changed since
    // OnEnable. Without a registration it does nothing. The registered callback refers to this
    // component and must not outlive it.
    HarroTerrainShadows::DisableTerrainShadowProbe(*this);
    lightMap = nullptr;
    feature = nullptr;
}

void HarroTerrainRenderer::UpdateSegments(bool recreateCullingGroup) {
    const Vector3 size = terrainAsset ? terrainAsset->size : Vector3{};
    // The number of segments is a divisor here and in GetDrawParams, so it must not be zero. It is
    // corrected before ClampSettings uses it, and the levels are counted only after that.
    segments = std::max(segments, 1);
    if (terrainAsset) lodSettings.ClampSettings(terrainAsset->Resolution(), segments);
    // Diagonal of one segment, the tolerance by which TerrainBatcher groups segments of similar
    // depth. A terrain of 160 × 120 m with 16 segments per side gives 200 / 16 = 12.5.
    segmentDepthRange = std::hypot(size.x, size.z) / float(segments);
    lods.resize(size_t(lodSettings.CurrentLodLevels()));
    for (LodRenderData& lod : lods) {
        lod.segments.clear();
        lod.propertyBlock.Set(ShaderProps::LODData, lodSettings.LodData());
        lod.propertyBlock.Set(ShaderProps::LODRange, lodSettings.lodRange);
    }
    propManager.SetSegments(segments);
    const float share = 1 / float(segments);
    segmentDatas.clear();
    for (int row = 0; row < segments; ++row) {
        for (int column = 0; column < segments; ++column) {
            // Offset and size as fractions of the terrain. The order must match segmentBounds,
            // because one index is used for both. Of 16 × 16 segments, row 2, column 3 has index
            // 35 and the offset (0.1875, 0.125).
            segmentDatas.push_back({float(column) * share, float(row) * share, share, share});
        }
    }
    if (terrainAsset) {
        terrainAsset->Material();
        terrainAsset->ToggleCommonKeyword(ShaderProps::ProceduralKeyword, true);
    }
    if (recreateCullingGroup) SetupCullingGroup();
}

void HarroTerrainRenderer::SetupCullingGroup() {
    cullingGroup.spheres.clear();
    for (const Engine::Bounds& box : segmentBounds) {
        // The sphere encloses the box: extents (4, 2, 4) give a radius of 6, plus the margin.
        // Sphere i must belong to segment i, because SetupLodRenderData uses the indices found
        // here for segmentBounds.
        cullingGroup.spheres.push_back({box.center, Length(box.extents) + inflateBounds});
    }
}

HarroTerrainLodSettings HarroTerrainRenderer::LodsFor(const Engine::Camera* camera) const {
    HarroTerrainLodSettings lods = lodSettings;
    if (!camera || !camera->target) return lods;
    const auto whole = float(Engine::GraphicsDevice::Current().Display().height);
    // The 1.5 keeps detail a little above the plain ratio of heights. A target of 270 rows on a
    // display of 1080 gives 0.375, so an end distance of 100 becomes 37. Only distances change, so
    // the number of levels still fits the lods member.
    const float share = Engine::Clamp(1.5f * float(camera->target->Height()) / whole, 0.25f, 1.0f);
    lods.lodStartDist = int(float(lods.lodStartDist) * share);
    lods.lodEndDist = int(float(lods.lodEndDist) * share);
    return lods;
}

void HarroTerrainRenderer::SetupLodRenderData(const Engine::Camera* camera, Vector3 camPos, bool forceLodZero) {
    for (LodRenderData& lod : lods) {
        lod.segments.clear();
        lod.propertyBlock.Set(ShaderProps::CameraPos, Vector4{camPos.x, camPos.y, camPos.z, 0});
    }
    if (forceLodZero || !camera) {
        // Takes all segments in their stored order, as the result must not depend on a view.
        visible.resize(segmentBounds.size());
        std::iota(visible.begin(), visible.end(), 0);
    } else {
        // The spheres give a quick first selection, which the exact test of the boxes then narrows
        // down.
        cullingGroup.Find(*camera, visible);
        const Engine::Frustum frustum = camera->GetFrustum();
        std::erase_if(visible, [&](int i) { return !Shows(frustum, segmentBounds[size_t(i)], inflateBounds); });
        // Draw the nearest first, because they hide others.
        const auto distance = [&](int segment) { return Distance(segmentBounds[size_t(segment)].center, camPos); };
        std::sort(visible.begin(), visible.end(), [&](int a, int b) { return distance(a) < distance(b); });
    }
    const float height = Owner().Position().y;
    const bool needsDepth = ProceduralTerrainFeature::RequiresMaliWorkaround() && camera && !forceLodZero;
    // The depth is needed only where TerrainBatcher groups segments by it. Otherwise it stays 0
    // and the view matrix isn't fetched.
    const Engine::Matrix4 view = needsDepth ? camera->View() : Engine::Matrix4();
    const HarroTerrainLodSettings seen = LodsFor(camera);
    // Objects on the terrain adapt to the main view only. Following several cameras, they would be rebuilt for each
    // one.
    const bool moves = camera && !camera->target;
    for (int index : visible) {
        const auto segment = size_t(index);
        const Engine::Bounds& box = segmentBounds[segment];
        // segmentBounds is set from outside and may have more entries than the grid, so surplus
        // ones are skipped.
        if (segment >= segmentDatas.size() || (useYClipping && box.Max().y < yClipThreshold)) continue;
        const int lod = forceLodZero ? 0 : seen.LodForBounds(box, camPos, height);
        const float depth = needsDepth ? TransformPoint(view, box.center).z : 0;
        lods[size_t(lod)].segments.push_back({segmentDatas[segment], depth});
        if (moves) propManager.SetLodForSegment(index, lod + lodSettings.propLodBias);
    }
}

const std::vector<TerrainDrawParams>& HarroTerrainRenderer::GetDrawParams(const Engine::Camera* camera,
                                                                          bool forceLodZero, bool forceNoVegetation) {
    static const Engine::ShaderName Reflection = "_Reflection", ClipHeight = "_ClipHeight";
    drawParams.clear();
    if (segmentBounds.empty() || !terrainAsset || !terrainAsset->Material()) return drawParams;
    Vector3 eye = camera ? camera->Owner().Position() : Vector3{};
    // High up over the sea floor, the camera may still be close to a mountain, so only its horizontal distance decides
    // on the level of detail. Small pictures in the display save this effort.
    if (camera && !camera->target) eye.y = Owner().Position().y;
    SetupLodRenderData(camera, eye, forceLodZero);
    terrainAsset->SetupQuality(receiveShadows, useEnvironmentReflections, useSpecularHighlights);

    const int resolution = terrainAsset->Resolution(), perSegment = resolution / segments;
    const int maxLod = HarroTerrainLodSettings::GetMaxLod(resolution, segments);
    const auto cubemap =
        probeOverride && probeOverride->texture ? probeOverride->texture : LightProbeUtility::GetSceneCubemap();
    Vector4 lodData = LodsFor(camera).LodData();
    if (forceLodZero) lodData.x = 1;
    for (size_t i = 0; i < lods.size(); ++i) {
        if (lods[i].segments.empty()) continue;
        Engine::Block& block = lods[i].propertyBlock;
        // Each level halves the squares per side. With a resolution of 1024 and 16 segments,
        // perSegment is 64, so level 2 has a side of 16 and 6 * 16 * 16 = 1536 vertices. For
        // shadows, level 0 becomes 1, with a side of 32. At least one square remains.
        const int lod = std::min(int(i) + (camera ? 0 : ShadowLod), maxLod), side = std::max(perSegment >> lod, 1);
        block.Set(ShaderProps::LODData, lodData);
        block.Set(ShaderProps::Resolution, side);
        block.Set(ShaderProps::ResolutionInv, 1 / float(side));
        block.Set(ShaderProps::VertCount, 6 * side * side);
        block.Set(ShaderProps::CurrentLod, lod);
        LightProbeUtility::SetSHCoefficients(Owner().Position(), block);
        // The blocks are kept between calls, so the height is written even if nothing is to be
        // clipped. Otherwise a call for shadows would inherit the threshold of the last camera.
        block.Set(ClipHeight, useYClipping && camera ? yClipThreshold : -1e9f);
        if (cubemap) block.Set(Reflection, cubemap);
        drawParams.push_back({&lods[i].segments, terrainAsset->Material(), Owner().LocalToWorld(), 6 * side * side,
                              &block, Owner().Layer(), segmentDepthRange, true, 0});
    }
    // The light map can't contain reflections, which depend on the viewpoint.
    if (camera && lightMap && !drawParams.empty() && !useEnvironmentReflections && !useSpecularHighlights)
        lightMap->Update(*terrainAsset, Owner().LocalToWorld(), *drawParams.front().block);
    if (forceNoVegetation || !enableVegetation) return drawParams;
    // Counted before plants are appended to the same list, so that the inner loop runs over the
    // land's entries only.
    const size_t landDraws = drawParams.size();
    for (size_t layer = 0; layer < terrainAsset->VegetationLayers().size(); ++layer) {
        const auto& material = terrainAsset->VegetationLayers()[layer];
        if (!material) continue;
        for (size_t i = 0; i < landDraws; ++i) {
            // Must be a copy, because push_back may move the list's elements. The copy still
            // shares the segments and the block of its land entry.
            TerrainDrawParams plants = drawParams[i];
            plants.material = material;
            plants.useIndexBuffer = false;
            plants.lodBias = terrainAsset->GetVegetationLodBias(layer);
            if (!camera) plants.elementCount = 6 * perSegment * perSegment;  // all visible plants cast shadows
            // Each step of the bias halves the number of vertices, but never to fewer than one
            // triangle. With a bias of 2, the limit is 12: 1536 becomes 384, while 6 stays 6.
            if (plants.elementCount > 3 << plants.lodBias) plants.elementCount >>= plants.lodBias;
            drawParams.push_back(std::move(plants));
        }
    }
    return drawParams;
}

// Transforms all eight corners, because a rotated entity turns the box, and two opposite corners
// wouldn't enclose it. Needs terrainAsset to be set.
Engine::Bounds HarroTerrainRenderer::GetBounds(float x, float z, float dx, float dz, float minY, float maxY) {
    const Vector3 size = terrainAsset->size;
    if (maxY < 0) maxY = size.y;
    Vector3 low{INFINITY, INFINITY, INFINITY}, high = -low;
    for (int corner = 0; corner < 8; ++corner) {
        // The bits of corner choose the near or far side in x, y and z. The terrain is centred on
        // its entity, hence the 0.5: with a width of 1000, x = 0.25 and dx = 0.0625 reach from
        // -250 to -187.5.
        const Vector3 local{size.x * ((corner & 1 ? x + dx : x) - 0.5f), corner & 2 ? maxY : minY,
                            size.z * ((corner & 4 ? z + dz : z) - 0.5f)};
        const Vector3 p = TransformPoint(Owner().LocalToWorld(), local);
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    return {(low + high) / 2, (high - low) / 2};
}

}  // namespace Stratolance::Match
