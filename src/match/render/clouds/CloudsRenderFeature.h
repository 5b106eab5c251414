#pragma once

#include <memory>
#include <vector>

#include "engine/render/Frame.h"

namespace Stratolance::Match {

class CloudVolume;

struct CloudSettings {
    std::shared_ptr<Engine::Texture> Noise3D;
    /// When the clouds are blended in: before particles and similar effects, which can be in front of the clouds and
    /// whose shaders handle clouds themselves.
    Engine::FramePoint BlitPassEvent = Engine::FramePoint::AmidTransparent;
    /// Uses the next noise texture in each frame.
    bool useSTBN = false;
    float NoiseScale = 1;
    /// Must contain at least one texture.
    std::vector<std::shared_ptr<Engine::Texture>> Noise2D;
};

/// Renders the clouds by ray marching, into a buffer of half the size.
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
    /// Returns the share of the cloud buffer that is used, along each side. On middle quality levels, clouds get a
    /// higher resolution than the rest of the scene, because their fine edges need it.
    static float GetCloudsRenderScaleForCamera(const Engine::CameraFrame& frame);

private:
    const CloudVolume& volume;
    CloudSettings settings;
    CloudRaymarchPass raymarch;
    CloudBlitPass blit;
};

}  // namespace Stratolance::Match
