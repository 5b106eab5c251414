#pragma once

#include <vector>

#include "engine/render/Particles.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// Plays all particle systems and trails of its entity and its children together.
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

    /// Seconds in which trails fade out after emission stops. If 0, trails don't fade; each of their points disappears
    /// at the end of its own life.
    float fadeTime = 0;
    /// Seconds until the trails have faded out.
    float fading = 0;
    std::vector<Engine::Ref<Engine::ParticleSystem>> particles;
    std::vector<Engine::Ref<Engine::TrailRenderer>> ribbons;
};

}  // namespace Stratolance::Match
