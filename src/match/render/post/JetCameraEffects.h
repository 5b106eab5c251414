#pragma once

#include <optional>

#include "match/jets/player/CameraSystem.h"
#include "match/render/post/PostRadialBlur.h"

namespace Stratolance::Match {

/// What the chase camera's speed does to the picture. Beside the CameraSystem.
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
