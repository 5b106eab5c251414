#pragma once

#include <array>

#include "engine/render/Frame.h"
#include "match/render/terrain/ObjectManager.h"
#include "match/render/terrain/TerrainDrawer.h"

namespace Stratolance::Match {

/// Turns what surfaces want drawn into draws of many segments each. A draw has room for MaxPatchCount of them.
class TerrainBatcher {
public:
    static constexpr int MaxPatchCount = 32;
    /// Of a group of segments that lie at about the same depth.
    static constexpr int VertexBudget = 4096;

    /// shaderPass names the pass of each material; without a name it is the first.
    explicit TerrainBatcher(bool avoidsOverlap = false, std::optional<Engine::ShaderName> shaderPass = {})
        : avoidsOverlap(avoidsOverlap), shaderPass(shaderPass) {}

    void EnqueueDrawCalls(const std::vector<TerrainDrawParams>& drawParams, Engine::CommandList& list,
                          uint32_t cameraCullingMask);

private:
    /// Segments of one draw, by their place in its list.
    struct InstanceGroup {
        std::array<int, MaxPatchCount> indices;
        int count = 0, totalVerts = 0;

        void Add(int index, int vertices) { indices[size_t(count++)] = index, totalVerts += vertices; }
        void Clear() { count = totalVerts = 0; }
        bool IsSameDepth(float depth, float maxRadius, const std::vector<SegmentRenderData>& data) const;
    };

    void DrawInstancedDefault(const TerrainDrawParams& drawParam, Engine::CommandList& list);
    /// Some devices draw wrongly when segments of one draw cover each other; so each draw gets those side by side.
    void DrawInstancedAvoidScreenSpaceOverlap(const TerrainDrawParams& drawParam, Engine::CommandList& list);
    void EnqueueDraw(Engine::CommandList& list, const TerrainDrawParams& drawParam, int instanceCount);

    bool avoidsOverlap;
    std::optional<Engine::ShaderName> shaderPass;
    std::array<Engine::Vector4, MaxPatchCount> segmentDataArray;
    std::array<InstanceGroup, MaxPatchCount> groups;
};

/// Draws all surfaces of one type.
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

    /// Land that dissolves where things lie close behind it has to know them.
    void Execute(Engine::CameraFrame& frame) override;
};

/// Draws land before the solid objects. One for all terrains of a world, as long as there are any.
class ProceduralTerrainFeature : public Engine::Feature {
public:
    ProceduralTerrainFeature();
    static std::shared_ptr<ProceduralTerrainFeature> Shared();

    /// Whether the device mixes up segments of one draw that cover each other.
    static bool RequiresMaliWorkaround();

    void AddPasses(Engine::CameraFrame& frame) override { frame.Enqueue(terrainPass); }

private:
    TerrainRenderPass terrainPass;
};

}  // namespace Stratolance::Match
