#pragma once

#include <array>

#include "engine/render/Frame.h"
#include "match/render/terrain/ObjectManager.h"
#include "match/render/terrain/TerrainDrawer.h"

namespace Stratolance::Match {

/// Combines the segments of surfaces into instanced draw calls, each with up to MaxPatchCount segments.
class TerrainBatcher {
public:
    static constexpr int MaxPatchCount = 32;
    /// Greatest number of vertices in a group of segments of similar depth.
    static constexpr int VertexBudget = 4096;

    /// shaderPass is the name of the material pass to draw. If empty, the first pass is used.
    explicit TerrainBatcher(bool avoidsOverlap = false, std::optional<Engine::ShaderName> shaderPass = {})
        : avoidsOverlap(avoidsOverlap), shaderPass(shaderPass) {}

    void EnqueueDrawCalls(const std::vector<TerrainDrawParams>& drawParams, Engine::CommandList& list,
                          uint32_t cameraCullingMask);

private:
    /// Segments of one draw call, as indices into the segment list.
    struct InstanceGroup {
        std::array<int, MaxPatchCount> indices;
        int count = 0, totalVerts = 0;

        void Add(int index, int vertices) { indices[size_t(count++)] = index, totalVerts += vertices; }
        void Clear() { count = totalVerts = 0; }
        bool IsSameDepth(float depth, float maxRadius, const std::vector<SegmentRenderData>& data) const;
    };

    void DrawInstancedDefault(const TerrainDrawParams& drawParam, Engine::CommandList& list);
    /// Avoids draw calls whose segments overlap on the screen, which some devices draw incorrectly. Each call contains
    /// only segments of similar depth.
    void DrawInstancedAvoidScreenSpaceOverlap(const TerrainDrawParams& drawParam, Engine::CommandList& list);
    void EnqueueDraw(Engine::CommandList& list, const TerrainDrawParams& drawParam, int instanceCount);

    bool avoidsOverlap;
    std::optional<Engine::ShaderName> shaderPass;
    std::array<Engine::Vector4, MaxPatchCount> segmentDataArray;
    std::array<InstanceGroup, MaxPatchCount> groups;
};

/// Draws all surfaces of one type, such as land or water.
template <class Drawer>
class ProceduralTerrainRenderPass : public Engine::Pass {
public:
    ProceduralTerrainRenderPass(std::string_view passName, Engine::FramePoint point, bool avoidsOverlap)
        : Pass(point), passName(passName), batcher(avoidsOverlap) {}

    void Execute(Engine::CameraFrame& frame) override {
        const Engine::Camera& camera = frame.GetCamera();
        const auto& drawers = ObjectManager<Drawer>::Instance().Objects();
        if (camera.kind == Engine::CameraKind::Preview || drawers.empty()) return;
        auto list = Engine::CommandList::Take(passName);
        for (Drawer* drawer : drawers) {
            batcher.EnqueueDrawCalls(drawer->GetDrawParams(&camera, false, false), *list, camera.layerMask);
        }
        frame.Run(*list);
    }

private:
    std::string_view passName;
    TerrainBatcher batcher;
};

class HarroTerrainRenderer;

class TerrainRenderPass : public ProceduralTerrainRenderPass<HarroTerrainRenderer> {
public:
    using ProceduralTerrainRenderPass::ProceduralTerrainRenderPass;

    /// If a terrain blends with the objects behind it, draws solid objects first, because the terrain's shader needs
    /// their depth.
    void Execute(Engine::CameraFrame& frame) override;
};

/// Draws terrains before solid objects. A world has at most one, which lives as long as any terrain.
class ProceduralTerrainFeature : public Engine::Feature {
public:
    ProceduralTerrainFeature();
    static std::shared_ptr<ProceduralTerrainFeature> Shared();

    /// Returns true if the device draws overlapping segments of one call incorrectly.
    static bool RequiresMaliWorkaround();

    void AddPasses(Engine::CameraFrame& frame) override { frame.Enqueue(terrainPass); }

private:
    TerrainRenderPass terrainPass;
};

}  // namespace Stratolance::Match
