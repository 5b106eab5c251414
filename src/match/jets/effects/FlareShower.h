#pragma once

#include <vector>

#include "engine/render/Particles.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// Throws burning flares out behind a jet. Its entity has the particle system for their fire and smoke.
class FlareShower : public Engine::Component, public IParticleEffect {
public:
    void Play() override;
    void StopEmitting() override { flares.clear(); }
    void Clear() override;

    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;

private:
    struct Flare {
        Engine::Vector3 position, velocity;
        float seconds;
    };
    int count = 6;
    /// Seconds that each flare burns.
    float burnTime = 2.5f;
    /// Sideways speed of the outermost flares, in metres per second.
    float spread = 28;
    std::vector<Flare> flares;
};

}  // namespace Stratolance::Match
