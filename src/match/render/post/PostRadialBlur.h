#pragma once

#include "engine/render/Frame.h"
#include "engine/render/Volume.h"

namespace Stratolance::Match {

/// Streaks that run out from the middle of the view. Volumes switch it on and say how strong it is.
class PostRadialBlur : public Engine::VolumeSettings {
public:
    Engine::VolumeValue<bool> on{*this, false}, debug{*this, false};
    /// Where it begins and is strongest, from the middle (0) to the upper edge (1).
    Engine::VolumeValue<float> start{*this, 0, 0, 1}, end{*this, 1, 0, 2};
    /// In hundredths of the view.
    Engine::VolumeValue<float> length{*this, 10, 0, 100};
    /// Of the noise, in its repetitions per second.
    Engine::VolumeValue<float> speed{*this, 0, 0, 10};
    /// The picture is halved one time less than this.
    Engine::VolumeValue<int> downsample{*this, 2, 1, 4};
    /// Makes some streaks longer than others.
    Engine::VolumeValue<std::shared_ptr<Engine::Texture>> noise{*this, nullptr};
    Engine::VolumeValue<float> noiseBias{*this, 0, -1, 1}, noiseScale{*this, 1, 0, 2};

    bool IsActive() const { return on && length > 0; }
};

/// A darker rim.
class Vignette : public Engine::VolumeSettings {
public:
    Engine::VolumeValue<bool> enabled{*this, false};
    Engine::VolumeValue<float> intensity{*this, 1, 0, 1};
    Engine::VolumeValue<Engine::Color> color{*this, Engine::Color{0, 0, 0, 1}};
    /// Where it begins and where it has its full strength, from the middle (0) to the edges (1).
    Engine::VolumeValue<Engine::Vector2> range{*this, {0, 1}};
    /// How much the ways to the sides and up and down count.
    Engine::VolumeValue<Engine::Vector2> channelMask{*this, {1, 1}};

    bool IsActive() const { return enabled && intensity > 0; }
};

enum class RadialBlurMode { BlurAndVignette, VignetteOnly };

/// Draws both over what a camera saw, before bloom and tone.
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
    /// Of the noise. Advances once a frame, however many cameras draw.
    float animationTime = 0;
    int animatedFrame = -1;
};

/// Installs the pass for the game's cameras for as long as it exists.
class PostRadialBlurFeature : public Engine::Feature {
public:
    RadialBlurMode mode = RadialBlurMode::BlurAndVignette;

    void AddPasses(Engine::CameraFrame& frame) override;

private:
    PostRadialBlurPass pass;
};

}  // namespace Stratolance::Match
