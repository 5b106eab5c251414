#pragma once

#include <vector>

#include "engine/physics/RigidBody.h"
#include "engine/render/Particles.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// A piece of a wreck: shows its share of an aircraft, and flies as its body is pushed. Beside a body and a mesh
/// renderer; perhaps with fire below it.
class BrokenJetPiece : public Engine::Component {
public:
    enum class Share { Nose, Tail, LeftWing, RightWing };

    Engine::RigidBody& Rigidbody() const { return *rigidbody; }
    Share GetShare() const { return share; }
    /// place: where it belongs in the whole aircraft.
    void Show(std::shared_ptr<const Engine::Mesh> mesh, Engine::Vector3 place,
              const std::shared_ptr<Engine::Texture>& paint);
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
    /// Whose wreck it is: the whole mesh and the colours it wore. Before it is switched on.
    void SetAircraft(std::shared_ptr<const Engine::Mesh> whole, std::shared_ptr<Engine::Texture> paint) {
        aircraft = std::move(whole);
        aircraftPaint = std::move(paint);
    }
    Engine::Event<>& ExplosionFinished() override { return explosionFinished; }

    void Describe(Engine::Fields& fields) override { fields("IsSmallExplosion", isSmallExplosion); }
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void ShowPieces();
    void Explode();
    void ThrowPieces();

    /// And no pieces.
    bool isSmallExplosion = false;
    Engine::Vector3 velocity;
    std::shared_ptr<const Engine::Mesh> aircraft;
    std::shared_ptr<Engine::Texture> aircraftPaint;
    Engine::Event<> explosionFinished;
    std::vector<BrokenJetPiece*> pieces;
    float explosionTimer = 0;
};

}  // namespace Stratolance::Match
