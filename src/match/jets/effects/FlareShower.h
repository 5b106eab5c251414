#pragma once

#include <vector>

#include "engine/render/Particles.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// Throws burning flares out behind a jet. On an object of its model, beside the particles of their fire and smoke.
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
    /// Of each flare.
    float burnTime = 2.5f;
    /// Sideways, in metres per second.
    float spread = 28;
    std::vector<Flare> flares;
};

}  // namespace Stratolance::Match
