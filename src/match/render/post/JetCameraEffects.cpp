#include "match/render/post/JetCameraEffects.h"

#include "engine/render/Quality.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetCameraEffects> registered;

void JetCameraEffects::OnEnable() {
    feature.emplace();
    // Only the best quality level gets the blur, which needs an additional picture.
    const bool best = Engine::Quality::Current().LevelIndex() % 3 == 2;
    feature->mode = best ? RadialBlurMode::BlurAndVignette : RadialBlurMode::VignetteOnly;
}

Engine::Volume& JetCameraEffects::Settings() {
    if (!volume) {
        volume = &Owner().Add<Engine::Volume>();
        auto& blur = volume->Add<PostRadialBlur>();
        blur.end.Set(1.4f);
        blur.length.Set(8);
        blur.noise.Set(Engine::Texture::Noise());
        // Strong noise would turn the edges of clouds into a comb pattern.
        blur.noiseBias.Set(0.65f);
        blur.noiseScale.Set(0.35f);
        auto& vignette = volume->Add<Vignette>();
        vignette.intensity.Set(0.45f);
        vignette.range.Set({0.7f, 1.5f});
    }
    return *volume;
}

void JetCameraEffects::SetRadialBlur(bool on) {
    Settings().Find<PostRadialBlur>()->on.Set(on);
}

void JetCameraEffects::SetVignette(bool on) {
    Settings().Find<Vignette>()->enabled.Set(on);
}

void JetCameraEffects::SetRadialBlurStrength(float start, float speed) {
    auto& blur = *Settings().Find<PostRadialBlur>();
    blur.start.Set(start);
    blur.speed.Set(speed);
}

}  // namespace Stratolance::Match
