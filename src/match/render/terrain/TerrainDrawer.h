#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"

namespace Engine {
class Camera;
}

namespace Stratolance::Match {

struct SegmentRenderData {
    /// Corner (x, y) and size (z, w) in the surface's unit square.
    Engine::Vector4 data;
    /// Depth of the segment's centre along the view. Set only for devices that need it.
    float depthScreenSpace = 0;
};

/// A draw call for segments with the same material and level of detail.
struct TerrainDrawParams {
    const std::vector<SegmentRenderData>* segmentData = nullptr;
    std::shared_ptr<Engine::Material> material;
    Engine::Matrix4 modelMatrix;
    /// Number of elements in each segment: indices with the index buffer, vertices without it.
    int elementCount = 0;
    Engine::Block* block = nullptr;
    int layer = 0;
    float segmentDepthRange = 0;
    bool useIndexBuffer = true;
    int lodBias = 0;
};

/// A surface that is drawn in segments without a mesh, such as land or water.
class ITerrainDrawer {
public:
    virtual ~ITerrainDrawer() = default;

    virtual bool IsEnabled() const = 0;
    /// Returns what to draw in this frame. If camera is null, returns what casts shadows. Valid until the next call.
    virtual const std::vector<TerrainDrawParams>& GetDrawParams(const Engine::Camera* camera, bool forceLodZero,
                                                                bool forceNoVegetation) = 0;
};

/// Makes the graphics driver compile a material while the match is loading, instead of when it is first visible.
void WarmUp(std::shared_ptr<const Engine::Material> material);

}  // namespace Stratolance::Match
