#pragma once

#include <vector>

#include "engine/render/Particles.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// Plays the particles and ribbons of its object and below it as one.
class ParticleEffect : public Engine::Component, public IParticleEffect {
public:
    void Play() override;
    void StopEmitting() override;
    void Clear() override;

    void Describe(Engine::Fields& fields) override { fields("fadeTime", fadeTime); }
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowRibbons(float opacity);

    /// Seconds in which ribbons vanish once nothing is emitted; 0: each part by its own age.
    float fadeTime = 0;
    /// Left of it.
    float fading = 0;
    std::vector<Engine::Ref<Engine::ParticleSystem>> particles;
    std::vector<Engine::Ref<Engine::TrailRenderer>> ribbons;
};

}  // namespace Stratolance::Match
