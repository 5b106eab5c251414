#pragma once

#include <string>

#include "engine/base/Event.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

/// Particles: those of its object and below it. A component that exists only where pictures are drawn.
class IParticleEffect {
public:
    virtual ~IParticleEffect() = default;
    virtual void Play() = 0;
    /// What flies already lives on.
    virtual void StopEmitting() = 0;
    virtual void Clear() = 0;
};

/// The picture of an explosion in the air. Pooled.
class AerialExplosion : public Engine::Component {
public:
    Engine::Event<> ExplosionFinished;

    /// Plays; finished five seconds later.
    void Explosion();
    /// Plays once at the start of a match, so that nothing has to be loaded later.
    void Warmup() { Play(); }

    void OnDisable() override;
    void OnFrame() override;

private:
    void Play();

    /// Left to play; 0 when it doesn't.
    float seconds = 0;
};

/// The wreck of a jet, thrown into pieces. Pooled; switch it on after placing it.
class IBrokenJet {
public:
    virtual ~IBrokenJet() = default;
    /// Of the jet when it was destroyed.
    virtual void SetVelocity(Engine::Vector3 value) = 0;
    virtual Engine::Event<>& ExplosionFinished() = 0;
};

}  // namespace Stratolance::Match
