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

/// An aircraft's model in a match. What only eyes see does nothing unless the implementation draws.
class IGameplayAircraftVisuals {
public:
    virtual ~IGameplayAircraftVisuals() = default;

    /// Once, right after the model was made: whom its colliders belong to.
    virtual void Setup(Engine::Entity& collisionEntity) = 0;
    /// Counts may go on forever: the ports take turns.
    virtual Engine::Entity& NextMissilePortTransform(int missileCount) = 0;
    virtual Engine::Entity& NextGunSlotTransform(int bulletCount) = 0;
    /// Where the aircraft is and where its nose points.
    virtual Engine::Entity& GetJetTransform() = 0;
    virtual CollisionReference& GetJetCollisionReference() = 0;
    virtual Engine::Entity& GetModelObject() = 0;
    /// How much farther the chase camera stays behind this aircraft.
    virtual float GetCameraZOffset() const { return 0; }

    /// What its pilot lets it wear. Null decals leave their place free, no paint job shows the aircraft's own colours.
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
    virtual void TurnOffEffectsForCutscenes() {}
    virtual void SetPauseParticles(bool pause) { (void)pause; }
};

/// Knows how to make one aircraft's model.
class IAircraftVisual {
public:
    virtual ~IAircraftVisual() = default;
    /// Of the aircraft.
    virtual const std::string& Id() const = 0;
    virtual Match::EngineAudioType EngineAudioType() const { return Match::EngineAudioType::TwoEngineLarge; }
    /// Makes the model below parent, with an IGameplayAircraftVisuals on its own object.
    virtual Engine::Task<Engine::Ref<Engine::Entity>> NewGameplayModel(Engine::Entity& parent) const = 0;
};

/// The aircraft's looks, by their ids. Lives as long as the application.
class IAircraftVisualCollection {
public:
    virtual ~IAircraftVisualCollection() = default;
    /// Some other aircraft's for an unknown id.
    virtual const IAircraftVisual& GetAircraftVisual(std::string_view id) const = 0;
};

/// What the jet's animations show of enhancements. A component of the jet, where somebody looks.
class IJetEffects {
public:
    virtual ~IJetEffects() = default;
    virtual void SetDamageEffectState(bool active) = 0;
    virtual void SetShieldEffectState(bool active) = 0;
    virtual void SetHealEffectState(bool active) = 0;
};

/// Shows its object on the radar. A component of jets and missiles, where there is a radar.
class IRadarPin {
public:
    virtual ~IRadarPin() = default;
    virtual void SetShown(bool shown) = 0;
};

}  // namespace Stratolance::Match
