#pragma once

#include <memory>
#include <vector>

#include "engine/render/Frame.h"

namespace Stratolance::Match {

class CloudVolume;

struct CloudSettings {
    std::shared_ptr<Engine::Texture> Noise3D;
    /// Before what floats in the air: that may be nearer than the clouds, and looks through them by itself.
    Engine::FramePoint BlitPassEvent = Engine::FramePoint::AmidTransparent;
    /// Takes the next of the noise pictures every frame.
    bool useSTBN = false;
    float NoiseScale = 1;
    /// At least one.
    std::vector<std::shared_ptr<Engine::Texture>> Noise2D;
};

/// Marches through the clouds of the scene, ray by ray, into a picture of half the size.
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

/// Lays that picture over the land and the sea.
class CloudBlitPass : public Engine::Pass {
public:
    explicit CloudBlitPass(const CloudSettings& settings);
    void Execute(Engine::CameraFrame& frame) override;

private:
    std::shared_ptr<Engine::Material> material;
};

/// Draws a volume of clouds in the frames of all game cameras. Owned by the volume.
class CloudsRenderFeature : public Engine::Feature {
public:
    explicit CloudsRenderFeature(const CloudVolume& volume);

    void AddPasses(Engine::CameraFrame& frame) override;
    /// The used share of the picture of half the size, along each side. Middle levels of quality get more than of the
    /// scene around, for clouds are soft but have fine edges.
    static float GetCloudsRenderScaleForCamera(const Engine::CameraFrame& frame);

private:
    const CloudVolume& volume;
    CloudSettings settings;
    CloudRaymarchPass raymarch;
    CloudBlitPass blit;
};

}  // namespace Stratolance::Match
