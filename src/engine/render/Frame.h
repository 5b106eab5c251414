#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/CommandList.h"

namespace Engine {

class CameraFrame;
class GraphicsDevice;

/// Points in a camera's frame at which passes run. The frame draws opaque objects, the backdrop, transparent surfaces
/// such as water (queues below 3000), other transparent objects such as smoke, and post effects, in this order.
enum class FramePoint : uint8_t {
    BeforeOpaque,
    AfterOpaque,
    BeforeTransparent,
    AmidTransparent,
    AfterTransparent,
    BeforePost,
};

/// Custom drawing in a camera's frame. A Feature enqueues it again for each frame; passes at the same point run in the
/// order in which they were enqueued.
class Pass {
public:
    explicit Pass(FramePoint point) : point(point) {}
    virtual ~Pass() = default;

    FramePoint point;

    /// Called just before Execute. Use the list to set parameters and get transient textures; the list runs as soon as
    /// this function returns.
    virtual void Configure(CommandList&, CameraFrame&) {}
    virtual void Execute(CameraFrame& frame) = 0;
    /// Called at the end of the camera's frame, to release what Configure took.
    virtual void Cleanup(CommandList&) {}
};

/// Adds passes to the frames of all cameras. Registers itself with the current world and stays active until it is
/// destroyed.
class Feature {
public:
    Feature();
    virtual ~Feature();
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    /// Called once for each camera and frame.
    virtual void AddPasses(CameraFrame& frame) = 0;

private:
    World* world;
};

/// Selects the objects to draw and their shader passes.
struct DrawFilter {
    int firstQueue = 0, lastQueue = Material::LastQueue;
    uint32_t layerMask = ~0u;
    /// Names of the passes to draw; objects whose shader has none of them are skipped. If empty, draws the first pass.
    std::span<const ShaderName> passes;
    /// True when drawing a shadow map: skips objects that cast no shadow and doesn't mark the others as visible.
    bool castersOnly = false;
};

/// The frame of one camera while it is being drawn. Passes draw through it.
class CameraFrame {
public:
    Camera& GetCamera() const { return *camera; }
    /// Returns the size and format of the camera's image, with the render scale applied. Use them for transient
    /// textures.
    TextureOptions TargetOptions() const;
    float RenderScale() const { return renderScale; }

    void Enqueue(Pass& pass) { passes.push_back(&pass); }

    /// Runs a command list that starts with the camera's matrices and image as the target.
    void Run(const CommandList& list);
    /// Draws the objects inside a frustum into the camera's image, with the camera's matrices.
    void DrawObjects(const Frustum& frustum, const DrawFilter& filter);

private:
    friend class FrameDrawing;

    Camera* camera = nullptr;
    GraphicsDevice* device = nullptr;
    std::vector<Pass*> passes;
    float renderScale = 1;
};

}  // namespace Engine
