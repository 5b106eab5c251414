#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"

namespace Engine {
class Camera;
}

namespace Stratolance::Match {

struct SegmentRenderData {
    /// Corner and size in the surface's unit square.
    Engine::Vector4 data;
    /// Of the middle, along the view; only for devices that need it.
    float depthScreenSpace = 0;
};

/// Segments of a surface that are drawn alike.
struct TerrainDrawParams {
    const std::vector<SegmentRenderData>* segmentData = nullptr;
    std::shared_ptr<Engine::Material> material;
    Engine::Matrix4 modelMatrix;
    /// Of each segment: indices, or vertices without the index buffer.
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
    /// What to draw in this frame. Without a camera for the sun's shadows. Valid until the next call.
    virtual const std::vector<TerrainDrawParams>& GetDrawParams(const Engine::Camera* camera, bool forceLodZero,
                                                                bool forceNoVegetation) = 0;
};

/// Lets the device prepare a surface's material while the match still loads, instead of when it is first seen.
void WarmUp(std::shared_ptr<const Engine::Material> material);

}  // namespace Stratolance::Match
