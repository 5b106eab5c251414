#pragma once

#include "engine/render/Frame.h"
#include "engine/render/Volume.h"

namespace Stratolance::Match {

/// Radial blur: streaks from the centre of the view outwards. Controlled by volumes.
class PostRadialBlur : public Engine::VolumeSettings {
public:
    Engine::VolumeValue<bool> on{*this, false}, debug{*this, false};
    /// Distances from the centre (0) to the upper edge (1) at which the blur starts and is strongest.
    Engine::VolumeValue<float> start{*this, 0, 0, 1}, end{*this, 1, 0, 2};
    /// Length of the streaks, in percent of the view.
    Engine::VolumeValue<float> length{*this, 10, 0, 100};
    /// Speed of the noise, in repetitions per second.
    Engine::VolumeValue<float> speed{*this, 0, 0, 10};
    /// The picture is halved (downsample - 1) times before it is blurred.
    Engine::VolumeValue<int> downsample{*this, 2, 1, 4};
    /// Varies the length of the streaks.
    Engine::VolumeValue<std::shared_ptr<Engine::Texture>> noise{*this, nullptr};
    Engine::VolumeValue<float> noiseBias{*this, 0, -1, 1}, noiseScale{*this, 1, 0, 2};

    bool IsActive() const { return on && length > 0; }
};

/// Darkens the edges of the picture.
class Vignette : public Engine::VolumeSettings {
public:
    Engine::VolumeValue<bool> enabled{*this, false};
    Engine::VolumeValue<float> intensity{*this, 1, 0, 1};
    Engine::VolumeValue<Engine::Color> color{*this, Engine::Color{0, 0, 0, 1}};
    /// Distances from the centre (0) to the edges (1) at which the darkening starts and is complete.
    Engine::VolumeValue<Engine::Vector2> range{*this, {0, 1}};
    /// Weights of the horizontal and vertical distance.
    Engine::VolumeValue<Engine::Vector2> channelMask{*this, {1, 1}};

    bool IsActive() const { return enabled && intensity > 0; }
};

enum class RadialBlurMode { BlurAndVignette, VignetteOnly };

/// Draws blur and vignette over a camera's picture, before bloom and tone mapping.
class PostRadialBlurPass : public Engine::Pass {
public:
    PostRadialBlurPass();

    void SetMode(RadialBlurMode mode) { this->mode = mode; }
    void Configure(Engine::CommandList& list, Engine::CameraFrame& frame) override;
    void Execute(Engine::CameraFrame& frame) override;
    void Cleanup(Engine::CommandList& list) override;

private:
    void Animate(float speed);

    std::shared_ptr<Engine::Material> material;
    RadialBlurMode mode = RadialBlurMode::BlurAndVignette;
    bool blurs = false, darkens = false;
    /// Position of the noise. Advances once per frame, even if several cameras draw.
    float animationTime = 0;
    int animatedFrame = -1;
};

/// Adds a PostRadialBlurPass to all game cameras while this object exists.
class PostRadialBlurFeature : public Engine::Feature {
public:
    RadialBlurMode mode = RadialBlurMode::BlurAndVignette;

    void AddPasses(Engine::CameraFrame& frame) override;

private:
    PostRadialBlurPass pass;
};

}  // namespace Stratolance::Match
