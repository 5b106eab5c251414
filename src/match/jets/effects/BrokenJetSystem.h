#pragma once

#include <vector>

#include "engine/physics/RigidBody.h"
#include "engine/render/Particles.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/weapons/Effects.h"

namespace Stratolance::Match {

/// A piece of a wreck. Shows one part of an aircraft and moves with its rigid body. Its entity has a RigidBody and a
/// MeshRenderer, and may have burning particles below it, with a trail of smoke beside them.
class BrokenJetPiece : public Engine::Component {
public:
    enum class Share { Nose, Tail, LeftWing, RightWing };

    Engine::RigidBody& Rigidbody() const { return *rigidbody; }
    Share GetShare() const { return share; }
    /// place is the piece's position in the whole aircraft.
    void Show(std::shared_ptr<const Engine::Mesh> mesh, Engine::Vector3 place,
              const std::shared_ptr<Engine::Texture>& paint);
    /// Ends the trail together with the fire. `seconds` is the time since the explosion.
    void Burn(float seconds);
    /// Puts the piece back to its position in the aircraft, at rest.
    void Reset();

    void Describe(Engine::Fields& fields) override { fields("share", share); }
    void OnCreate() override;

private:
    Share share = Share::Nose;
    Engine::Vector3 startingPosition;
    Engine::Quaternion startingRotation;
    Companion<Engine::RigidBody> rigidbody{this};
    Engine::ParticleSystem* particleSystem = nullptr;
    Engine::TrailRenderer* trail = nullptr;
};

/// The wreck of a jet. When enabled, it explodes, throws its pieces about and falls for a few seconds.
class BrokenJetSystem : public Engine::Component, public IBrokenJet {
public:
    static constexpr float ExplosionDuration = 5;

    void SetVelocity(Engine::Vector3 value) override { velocity = value; }
    /// Sets the mesh and paint of the destroyed aircraft. Call it before the component is enabled.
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

    /// If true, the explosion is smaller and there are no pieces.
    bool isSmallExplosion = false;
    Engine::Vector3 velocity;
    std::shared_ptr<const Engine::Mesh> aircraft;
    std::shared_ptr<Engine::Texture> aircraftPaint;
    Engine::Event<> explosionFinished;
    std::vector<BrokenJetPiece*> pieces;
    float explosionTimer = 0;
};

}  // namespace Stratolance::Match
