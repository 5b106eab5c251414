#pragma once

#include <vector>

#include "engine/physics/RigidBody.h"
#include "engine/render/Particles.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// A piece of a wreck: takes its share of an aircraft's mesh, and flies as its body is pushed. Beside a body and a mesh
/// renderer; perhaps with fire below it.
class BrokenJetPiece : public Engine::Component {
public:
    enum class Share { Nose, Tail, LeftWing, RightWing };

    Engine::RigidBody& Rigidbody() const { return *rigidbody; }
    /// To where it belongs, at rest.
    void Reset();

    void Describe(Engine::Fields& fields) override { fields("share", share); }
    void OnCreate() override;

private:
    Share share = Share::Nose;
    Engine::Vector3 startingPosition;
    Engine::Quaternion startingRotation;
    Companion<Engine::RigidBody> rigidbody{this};
    Engine::ParticleSystem* particleSystem = nullptr;
};

/// Explodes when it is switched on, throws its pieces about and goes down for a few seconds.
class BrokenJetSystem : public Engine::Component, public IBrokenJet {
public:
    static constexpr float ExplosionDuration = 5;

    void SetVelocity(Engine::Vector3 value) override { velocity = value; }
    Engine::Event<>& ExplosionFinished() override { return explosionFinished; }

    void Describe(Engine::Fields& fields) override { fields("IsSmallExplosion", isSmallExplosion); }
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Explode();
    void ThrowPieces();

    /// And no pieces.
    bool isSmallExplosion = false;
    Engine::Vector3 velocity;
    Engine::Event<> explosionFinished;
    std::vector<BrokenJetPiece*> pieces;
    float explosionTimer = 0;
};

}  // namespace Stratolance::Match
