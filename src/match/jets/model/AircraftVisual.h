#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/world/Entity.h"
#include "engine/world/Task.h"
#include "match/jets/model/EngineAudioType.h"

namespace Stratolance {
class Decal;
class PaintJob;
}  // namespace Stratolance

namespace Stratolance::Match {

class CollisionReference;

enum class JetDamageState { NoDamage = 0, LightDamaged = 1, HeavyDamaged = 2 };

/// An aircraft's model in a match. Functions for visible effects do nothing if the match isn't drawn.
class IGameplayAircraftVisuals {
public:
    virtual ~IGameplayAircraftVisuals() = default;

    /// Call it once, right after the model was created. collisionEntity becomes the owner of its colliders.
    virtual void Setup(Engine::Entity& collisionEntity) = 0;
    /// Return the port where the missile or bullet with this number leaves the aircraft. The ports are used in turn, so
    /// the number can grow without limit.
    virtual Engine::Entity& NextMissilePortTransform(int missileCount) = 0;
    virtual Engine::Entity& NextGunSlotTransform(int bulletCount) = 0;
    /// Returns the entity whose position and direction are those of the aircraft.
    virtual Engine::Entity& GetJetTransform() = 0;
    /// Returns the entity that is drawn. It glides between the positions that GetJetTransform has in two ticks. Use it
    /// for whatever should stay in its place beside the visible aircraft.
    virtual Engine::Entity& Look() { return GetJetTransform(); }
    virtual CollisionReference& GetJetCollisionReference() = 0;
    virtual Engine::Entity& GetModelObject() = 0;
    /// Extra distance in metres between the chase camera and this aircraft.
    virtual float GetCameraZOffset() const { return 0; }

    /// Sets the decals and the paint job. A null decal leaves its place empty; without a paint job, the aircraft shows
    /// its own colours.
    virtual void ChangeCustomization(const std::vector<const Decal*>& decals, const PaintJob* paintJob) {
        (void)decals, (void)paintJob;
    }

    virtual void UpdateRudder(float rudderRotation) { (void)rudderRotation; }
    virtual void UpdateElevators(float elevatorRotation) { (void)elevatorRotation; }
    virtual void UpdateWingRotators(float speedIntensity) { (void)speedIntensity; }
    virtual void UpdateFlaps(float left, float right) { (void)left, (void)right; }
    virtual void UpdateAfterBurn(float intensity) { (void)intensity; }
    virtual void UpdateThrustChange(float currentThrust, float changeSpeed) { (void)currentThrust, (void)changeSpeed; }
    virtual void UpdateBreak(bool isBraking) { (void)isBraking; }

    virtual void PlayFlareVfx() {}
    virtual void SetChaffVfx(bool state) { (void)state; }
    virtual void SetDamageEffectVfx(bool state) { (void)state; }
    virtual void SetHealEffectVfx(bool state) { (void)state; }
    virtual void SetAstraEffectVfx(bool state) { (void)state; }
    virtual void SetDamageEffectState(JetDamageState state) { (void)state; }
    virtual void SetShieldEffectVfx(bool state) { (void)state; }
    virtual void SetInvulnerabilityEffectVfx(bool state) { (void)state; }
    virtual bool GetShieldEffectActive() const { return false; }

    virtual void SetupHitParticleEffects() {}
    virtual void PlayMachineGunHitEffect(bool isShielded) { (void)isShielded; }
    virtual void PlayMissileHitEffect(bool isShielded) { (void)isShielded; }
    virtual void SetPauseParticles(bool pause) { (void)pause; }
};

/// Creates the models of one type of aircraft.
class IAircraftVisual {
public:
    virtual ~IAircraftVisual() = default;
    virtual const std::string& Id() const = 0;
    virtual Match::EngineAudioType EngineAudioType() const { return Match::EngineAudioType::TwoEngineLarge; }
    /// Creates the model below parent. The model's entity has an IGameplayAircraftVisuals.
    virtual Engine::Task<Engine::Ref<Engine::Entity>> NewGameplayModel(Engine::Entity& parent) const = 0;
};

/// The looks of all aircraft, by id. Must outlive the jets that use them.
class IAircraftVisualCollection {
public:
    virtual ~IAircraftVisualCollection() = default;
    /// Returns the look of some other aircraft if the id is unknown.
    virtual const IAircraftVisual& GetAircraftVisual(std::string_view id) const = 0;
};

/// Shows the effects of enhancements on a jet. A component that jets have only if the match is drawn.
class IJetEffects {
public:
    virtual ~IJetEffects() = default;
    virtual void SetDamageEffectState(bool active) = 0;
    virtual void SetShieldEffectState(bool active) = 0;
    virtual void SetHealEffectState(bool active) = 0;
};

/// Shows its entity on the radar. A component that jets and missiles have only if there is a radar.
class IRadarPin {
public:
    virtual ~IRadarPin() = default;
    virtual void SetShown(bool shown) = 0;
};

}  // namespace Stratolance::Match
