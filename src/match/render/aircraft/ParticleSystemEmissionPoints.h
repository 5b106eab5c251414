#pragma once

#include <vector>

#include "engine/render/Particles.h"

namespace Stratolance::Match {

/// Emits particles from several points at once, at the rate of the particle system on its entity. That system must not
/// play by itself.
class ParticleSystemEmissionPoints final : public Engine::Component {
public:
    std::vector<Engine::Ref<Engine::Entity>> points;

    void Describe(Engine::Fields& fields) override { fields("points", points); }
    void OnFrame() override;

private:
    /// Seconds since the last emission.
    float time = 0;
};

}  // namespace Stratolance::Match
