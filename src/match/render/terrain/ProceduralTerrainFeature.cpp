/*
 * Brings terrains to the screen: the feature adds a pass, the pass asks each registered terrain
 * for its draw parameters, and TerrainBatcher turns these into instanced draw calls. The batcher
 * either fills calls in the given order or, on devices that need it, groups segments by depth
 * first. Its arrays are reused from call to call, so a batcher handles one list of segments at a
 * time.
 */
#include "match/render/terrain/ProceduralTerrainFeature.h"

#include <algorithm>

#include "engine/render/GraphicsDevice.h"
#include "match/render/terrain/HarroTerrainRenderer.h"
#include "match/render/terrain/IndexBufferGen.h"

namespace Stratolance::Match {

using Engine::CommandList;

void TerrainBatcher::EnqueueDrawCalls(const std::vector<TerrainDrawParams>& drawParams, CommandList& list,
                                      uint32_t cameraCullingMask) {
    for (const TerrainDrawParams& drawParam : drawParams) {
        // Land and plants of the same level share a block but may differ in bias, so it is written
        // anew for each entry.
        drawParam.block->Set(ShaderProps::LodBias, drawParam.lodBias);
        if (!(cameraCullingMask >> drawParam.layer & 1)) continue;
        if (avoidsOverlap)
            DrawInstancedAvoidScreenSpaceOverlap(drawParam, list);
        else
            DrawInstancedDefault(drawParam, list);
    }
}

void TerrainBatcher::DrawInstancedDefault(const TerrainDrawParams& drawParam, CommandList& list) {
    const auto& segments = *drawParam.segmentData;
    // Splits the list into full calls and a remainder: 70 segments become calls of 32, 32 and 6.
    for (size_t first = 0; first < segments.size(); first += MaxPatchCount) {
        const size_t count = std::min(segments.size() - first, size_t(MaxPatchCount));
        for (size_t i = 0; i < count; ++i) segmentDataArray[i] = segments[first + i].data;
        EnqueueDraw(list, drawParam, int(count));
    }
}

bool TerrainBatcher::InstanceGroup::IsSameDepth(float depth, float maxRadius,
                                                const std::vector<SegmentRenderData>& data) const {
    // Compares with the group's first segment only, so two later members may be almost twice
    // maxRadius apart. An empty group accepts any depth.
    return count == 0 || std::abs(depth - data[size_t(indices[0])].depthScreenSpace) < maxRadius;
}

void TerrainBatcher::DrawInstancedAvoidScreenSpaceOverlap(const TerrainDrawParams& drawParam, CommandList& list) {
    const auto& segments = *drawParam.segmentData;
    for (InstanceGroup& group : groups) group.Clear();
    for (size_t i = 0; i < segments.size(); ++i) {
        for (InstanceGroup& group : groups) {
            // The budget is checked before a segment is added, so an empty group accepts even one
            // that exceeds it. With 1536 vertices each, a group takes three segments, because 3072
            // is still below 4096 and 4608 isn't.
            if (group.totalVerts >= VertexBudget || group.count >= MaxPatchCount ||
                !group.IsSameDepth(segments[i].depthScreenSpace, drawParam.segmentDepthRange, segments))
                continue;
            group.Add(int(i), drawParam.elementCount);
            break;
        }
    }
    for (const InstanceGroup& group : groups) {
        if (group.count == 0) continue;
        for (int i = 0; i < group.count; ++i) {
            segmentDataArray[size_t(i)] = segments[size_t(group.indices[size_t(i)])].data;
        }
        EnqueueDraw(list, drawParam, group.count);
    }
}

void TerrainBatcher::EnqueueDraw(CommandList& list, const TerrainDrawParams& drawParam, int instanceCount) {
    const int pass = shaderPass ? drawParam.material->FindPass(*shaderPass) : 0;
    // A material without the requested pass is left out, such as one that has no pass for shadows.
    if (pass < 0) return;
    // Passes the whole array. Entries from instanceCount on may be left over from earlier calls,
    // but no instance uses them.
    drawParam.block->SetArray(ShaderProps::SegmentData, segmentDataArray);
    list.DrawProcedural(drawParam.useIndexBuffer ? IndexBufferGen::Shared() : nullptr, drawParam.modelMatrix,
                        drawParam.material, pass, drawParam.elementCount, instanceCount, drawParam.block);
}

void WarmUp(std::shared_ptr<const Engine::Material> material) {
    static const Engine::ShaderName Picture = "_WarmUp";
    auto list = CommandList::Take("Warm up");
    list->GetTransient(Picture, {.width = 1, .height = 1, .target = true});
    list->SetTarget(Picture);
    // A single triangle on a target of one pixel is enough to make the driver prepare the shader,
    // which would otherwise delay the first frame that shows the material.
    list->DrawProcedural({}, std::move(material), 0, 3);
    list->ReleaseTransient(Picture);
    list->Run();
}

void TerrainRenderPass::Execute(Engine::CameraFrame& frame) {
    static const Engine::ShaderName CameraDepth = "_CameraDepthTexture";
    const auto& drawers = ObjectManager<HarroTerrainRenderer>::Instance().Objects();
    const bool blends = std::ranges::any_of(
        drawers, [](auto* one) { return one->terrainAsset && one->terrainAsset->enableDepthBlend; });
    auto& device = Engine::GraphicsDevice::Current();
    if (blends && device.cameraDepth) {
        const Engine::Camera& camera = frame.GetCamera();
        frame.DrawObjects(camera.GetFrustum(), {0, Engine::Material::LastSolidQueue, camera.layerMask, {}});
        // The shader reads a copy, because the depth buffer itself is in use as a target while
        // terrains are drawn. The copy must follow DrawObjects to contain the solid objects.
        device.GetTransient(CameraDepth, device.cameraDepth->Options());
        device.Copy(device.cameraDepth, Engine::Target(CameraDepth), nullptr, 0);
    }
    ProceduralTerrainRenderPass::Execute(frame);
    if (blends) device.ReleaseTransient(CameraDepth);
}

ProceduralTerrainFeature::ProceduralTerrainFeature()
    : terrainPass("Render Terrain", Engine::FramePoint::BeforeOpaque, RequiresMaliWorkaround()) {}

std::shared_ptr<ProceduralTerrainFeature> ProceduralTerrainFeature::Shared() {
    // A weak pointer, so that the feature ends with the last terrain that holds it. The local
    // pointer keeps a new one alive until the caller has taken it.
    static const Engine::WorldLocal<std::weak_ptr<ProceduralTerrainFeature>> shared;
    auto feature = shared->lock();
    if (!feature) *shared = feature = std::make_shared<ProceduralTerrainFeature>();
    return feature;
}

bool ProceduralTerrainFeature::RequiresMaliWorkaround() {
    // Depends on the graphics interface too: the same chip with another interface gets the plain
    // batches. SetupLodRenderData must use the same condition as the batcher, because without it
    // all depths are 0 and would count as similar.
    const Engine::DeviceFacts& facts = Engine::GraphicsDevice::Current().Facts();
    return facts.name.find("Mali") != std::string::npos &&
           (facts.interface == "OpenGL ES 2" || facts.interface == "OpenGL ES 3");
}

}  // namespace Stratolance::Match
