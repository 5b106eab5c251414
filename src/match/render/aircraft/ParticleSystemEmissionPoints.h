#pragma once

#include <vector>

#include "engine/render/Particles.h"

namespace Stratolance::Match {

/// Lets the particles of its object come out of several places at once, as often as their own rate says. The particle
/// system must not play by itself.
class ParticleSystemEmissionPoints final : public Engine::Component {
public:
    std::vector<Engine::Ref<Engine::Entity>> points;

    void Describe(Engine::Fields& fields) override { fields("points", points); }
    void OnFrame() override;

private:
    /// Seconds since the last ones.
    float time = 0;
};

}  // namespace Stratolance::Match
