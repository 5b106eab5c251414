#pragma once

#include <memory>
#include <vector>

#include "engine/render/Frame.h"

namespace Stratolance::Match {

class CloudVolume;

struct CloudSettings {
    std::shared_ptr<Engine::Texture> Noise3D;
    /// Point in the frame at which the clouds are blended into the picture. Particles and similar effects are drawn
    /// later, because they can be in front of the clouds. Their shaders compute what the clouds hide.
    Engine::FramePoint BlitPassEvent = Engine::FramePoint::AmidTransparent;
    /// If true, each frame uses the next texture of Noise2D.
    bool useSTBN = false;
    float NoiseScale = 1;
    /// Must contain at least one texture.
    std::vector<std::shared_ptr<Engine::Texture>> Noise2D;
};

/// Renders the clouds by ray marching, into a buffer of half the screen's width and height.
class CloudRaymarchPass : public Engine::Pass {
public:
    CloudRaymarchPass(const CloudVolume& volume, const CloudSettings& settings);

    void Configure(Engine::CommandList& list, Engine::CameraFrame& frame) override;
    void Execute(Engine::CameraFrame& frame) override;
    void Cleanup(Engine::CommandList& list) override;

private:
    void SetupMaterial();

    const CloudVolume& volume;
    const CloudSettings& settings;
    size_t noiseFrameIndex = 0;
    std::shared_ptr<Engine::Material> material;
};

/// Blends the cloud buffer over land and sea.
class CloudBlitPass : public Engine::Pass {
public:
    explicit CloudBlitPass(const CloudSettings& settings);
    void Execute(Engine::CameraFrame& frame) override;

private:
    std::shared_ptr<Engine::Material> material;
};

/// Draws a cloud volume in all game cameras. Owned by the volume.
class CloudsRenderFeature : public Engine::Feature {
public:
    explicit CloudsRenderFeature(const CloudVolume& volume);

    void AddPasses(Engine::CameraFrame& frame) override;
    /// Returns the fraction of the cloud buffer's width and height that is used. It follows the camera's render scale,
    /// but is higher on middle quality levels, because the fine edges of clouds need it.
    static float GetCloudsRenderScaleForCamera(const Engine::CameraFrame& frame);

private:
    const CloudVolume& volume;
    CloudSettings settings;
    CloudRaymarchPass raymarch;
    CloudBlitPass blit;
};

}  // namespace Stratolance::Match
