#pragma once

#include <string>

#include "engine/base/Event.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

/// A particle effect: all particles of its entity and its children. Exists only if the match is drawn.
class IParticleEffect {
public:
    virtual ~IParticleEffect() = default;
    virtual void Play() = 0;
    /// Emits no new particles, but lets the existing ones finish.
    virtual void StopEmitting() = 0;
    virtual void Clear() = 0;
};

/// The visible explosion of a jet or missile in the air. Pooled.
class AerialExplosion : public Engine::Component {
public:
    Engine::Event<> ExplosionFinished;
    /// Child entities that are hidden if the explosion isn't bright.
    std::vector<Engine::Ref<Engine::Entity>> brightParts;

    void Describe(Engine::Fields& fields) override { fields("brightParts", brightParts); }

    /// Plays the explosion, with smoke only if isBright is false. ExplosionFinished is raised five seconds later.
    void Explosion(bool isBright);
    /// Plays the effect once at the start of a match, so that nothing has to be loaded later.
    void Warmup() { Play(); }

    void OnDisable() override;
    void OnFrame() override;

private:
    void Play();

    /// Seconds until the explosion is over; 0 if none is playing.
    float seconds = 0;
};

/// The wreck of a jet, which breaks into pieces. Pooled. Place it, then activate its entity.
class IBrokenJet {
public:
    virtual ~IBrokenJet() = default;
    /// Sets the jet's velocity at the moment of its destruction.
    virtual void SetVelocity(Engine::Vector3 value) = 0;
    virtual Engine::Event<>& ExplosionFinished() = 0;
};

}  // namespace Stratolance::Match
