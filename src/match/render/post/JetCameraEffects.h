#pragma once

#include <optional>

#include "match/jets/player/CameraSystem.h"
#include "match/render/post/PostRadialBlur.h"

namespace Stratolance::Match {

/// Adds blur and vignette to the chase camera at high speed. Must be on the entity of the CameraSystem.
class JetCameraEffects : public Engine::Component, public ICameraEffects {
public:
    void SetRadialBlur(bool on) override;
    void SetVignette(bool on) override;
    void SetRadialBlurStrength(float start, float speed) override;

    void OnEnable() override;
    void OnDisable() override { feature.reset(); }

private:
    Engine::Volume& Settings();

    Engine::Ref<Engine::Volume> volume;
    std::optional<PostRadialBlurFeature> feature;
};

}  // namespace Stratolance::Match
