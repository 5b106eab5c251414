#pragma once

#include <memory>

#include "engine/render/Frame.h"

namespace Stratolance::Match {

class CloudVolume;

/// Marches through the clouds of the scene, ray by ray, into a picture of half the size.
class CloudRaymarchPass : public Engine::Pass {
public:
    explicit CloudRaymarchPass(const CloudVolume& volume);

    void Configure(Engine::CommandList& list, Engine::CameraFrame& frame) override;
    void Execute(Engine::CameraFrame& frame) override;
    void Cleanup(Engine::CommandList& list) override;

private:
    void SetupMaterial();

    const CloudVolume& volume;
    std::shared_ptr<Engine::Material> material;
};

/// Lays that picture over the land and the sea. What floats in the air comes later: it may be nearer than the clouds.
class CloudBlitPass : public Engine::Pass {
public:
    CloudBlitPass();
    void Execute(Engine::CameraFrame& frame) override;

private:
    std::shared_ptr<Engine::Material> material;
};

/// Draws a volume of clouds in the frames of all game cameras. Owned by the volume.
class CloudsRenderFeature : public Engine::Feature {
public:
    explicit CloudsRenderFeature(const CloudVolume& volume) : volume(volume), raymarch(volume) {}

    void AddPasses(Engine::CameraFrame& frame) override;
    /// The used share of the picture of half the size, along each side. Middle levels of quality get more than of the
    /// scene around, for clouds are soft but have fine edges.
    static float GetCloudsRenderScaleForCamera(const Engine::CameraFrame& frame);

private:
    const CloudVolume& volume;
    CloudRaymarchPass raymarch;
    CloudBlitPass blit;
};

}  // namespace Stratolance::Match
