#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/CommandList.h"

namespace Engine {

class CameraFrame;
class GraphicsDevice;
struct RenderScene;

/// Where passes run in a camera's frame. Between them come the solid objects, the backdrop, transparent surfaces such
/// as water (queues below 3000), what floats in the air, and the post effects.
enum class FramePoint : uint8_t {
    BeforeOpaque,
    AfterOpaque,
    BeforeTransparent,
    AmidTransparent,
    AfterTransparent,
    BeforePost,
};

/// Drawing that is added to cameras' frames. Enqueued anew for each; those at one point run in the order of enqueuing.
class Pass {
public:
    explicit Pass(FramePoint point) : point(point) {}
    virtual ~Pass() = default;

    FramePoint point;

    /// Just before it runs: sets parameters, gets transient targets. The list runs at once.
    virtual void Configure(CommandList&, CameraFrame&) {}
    virtual void Execute(CameraFrame& frame) = 0;
    /// At the end of the camera's frame.
    virtual void Cleanup(CommandList&) {}
};

/// Something that enqueues passes for each camera. Exists as long as the features of the world are to have it.
class Feature {
public:
    Feature();
    virtual ~Feature();
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    virtual void AddPasses(CameraFrame& frame) = 0;

private:
    World* world;
};

/// Which objects to draw, and how.
struct DrawFilter {
    int firstQueue = 0, lastQueue = Material::LastQueue;
    uint32_t layerMask = ~0u;
    /// The passes to draw, where the object's shader has them; none means the first.
    std::span<const ShaderName> passes;
    /// True when drawing into a shadow map: skips objects that cast no shadow, and doesn't count the others as seen.
    bool castersOnly = false;
};

/// One camera's picture while it is being drawn.
class CameraFrame {
public:
    Camera& GetCamera() const { return *camera; }
    /// Of the picture: size after render scale, and format. Without depth and mipmaps, fit for transient targets.
    TextureOptions TargetOptions() const;
    float RenderScale() const { return renderScale; }

    void Enqueue(Pass& pass) { passes.push_back(&pass); }

    /// With the camera's matrices and picture set; a list may change them.
    void Run(const CommandList& list);
    /// Draws objects that a frustum touches, with matrices and picture of the camera.
    void DrawObjects(const Frustum& frustum, const DrawFilter& filter);

private:
    friend class FrameDrawing;

    Camera* camera = nullptr;
    GraphicsDevice* device = nullptr;
    RenderScene* scene = nullptr;
    std::vector<Pass*> passes;
    float renderScale = 1;
};

}  // namespace Engine
