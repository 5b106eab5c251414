#pragma once

#include <array>

#include "match/jets/model/HeadlessAircraft.h"
#include "match/render/aircraft/AircraftLook.h"
#include "match/render/aircraft/AircraftPaintjobs.h"
#include "match/render/aircraft/EngineEffects.h"
#include "match/render/aircraft/VFXMeshGroupFader.h"

namespace Stratolance::Match {

/// Visible model of an aircraft in a match.
class GameplayAircraftVisualsController : public ServerGameplayAircraftVisualsController {
public:
    /// Creates everything that is visible. Called once, when the model is created.
    void Show(const AircraftShape& shape);
    /// Contains everything visible. It can be moved relative to the body that bullets hit.
    Engine::Entity& Look() override { return *look; }
    /// The coarsest level of detail, in which the whole aircraft is one mesh.
    const Engine::MeshRenderer& FarLook() const {
        return static_cast<const Engine::MeshRenderer&>(*lodJetParts.back().renderers.front());
    }

    Engine::Entity& NextGunSlotTransform(int bulletCount) override;
    /// Moves the camera farther back for aircraft longer than 16 metres.
    float GetCameraZOffset() const override { return std::min(16 - shape->recipe.length, 0.0f); }

    void ChangeCustomization(const std::vector<const Decal*>& decals, const PaintJob* paintJob) override;
    /// Shows a test pattern on the aircraft.
    void SetPaintjobData(const AircraftPaintjobData& paintjobData) const;

    void UpdateRudder(float rudderRotation) override;
    void UpdateElevators(float elevatorRotation) override;
    void UpdateWingRotators(float speedIntensity) override;
    void UpdateFlaps(float left, float right) override;
    void UpdateAfterBurn(float intensity) override;
    void UpdateThrustChange(float currentThrust, float changeSpeed) override;
    void UpdateBreak(bool isBraking) override;

    void PlayFlareVfx() override;
    void SetChaffVfx(bool state) override { Effect(Chaff).SetActive(state); }
    void SetDamageEffectVfx(bool state) override;
    void SetHealEffectVfx(bool state) override;
    void SetAstraEffectVfx(bool state) override { Effect(Astra).SetActive(state); }
    void SetDamageEffectState(JetDamageState state) override;
    void SetShieldEffectVfx(bool state) override { shieldEffect->SetActiveWithFade(state); }
    void SetInvulnerabilityEffectVfx(bool state) override { invulnerabilityEffect->SetActiveWithFade(state); }
    bool GetShieldEffectActive() const override { return shieldEffect->Owner().ActiveSelf(); }

    void SetupHitParticleEffects() override;
    void PlayMachineGunHitEffect(bool isShielded) override;
    void PlayMissileHitEffect(bool isShielded) override;
    void SetPauseParticles(bool pause) override;

    void OnFixedStep() override;

private:
    enum class JetTrailState { Default = 0, HealEnhancement = 1, DamageEnhancement = 2 };
    /// Effects that are switched on and off. Show() lists their templates in the same order.
    enum EffectKind { Heal, Damage, Astra, Chaff, Flares, DamagedLeftWing, DamagedRightWing, EffectCount };
    struct HitEffects {
        Engine::Ref<Engine::ParticleSystem> plain, shielded;
    };

    Engine::Entity& Effect(EffectKind kind) const { return *effects[kind]; }
    Engine::Entity& Attach(const char* name, Engine::Vector3 place = {}, Engine::Entity* parent = nullptr);
    VFXMeshGroupFader& AddFader(const char* name, const std::vector<Art::JetPart>& parts);
    void AddTrails();
    void SetTrailState(JetTrailState state, bool enable);
    void ShowVapour();
    void EndGunHits();
    /// Rotates all parts of this kind around one of their own axes.
    void Turn(Art::JetPart::Kind kind, float angle, Engine::Vector3 axis, float speed = 1);
    Engine::ParticleSystem& AddHitEffect(const char* name);

    const AircraftShape* shape = nullptr;
    Engine::Ref<Engine::Entity> look;
    std::vector<LodJetParts> lodJetParts;
    std::array<Engine::Ref<Engine::Entity>, EffectCount> effects;
    Engine::Ref<VFXMeshGroupFader> shieldEffect, invulnerabilityEffect;
    std::vector<Engine::Ref<AfterburnerEffect>> afterburnerEffects;
    std::vector<Engine::Ref<MuzzleFlashVisual>> muzzleFlashVisuals;
    std::vector<Engine::Ref<Engine::Entity>> breakParticles;
    std::vector<Engine::Ref<Engine::TrailRenderer>> trailRenderers;

    HitEffects machineGunHit, missileHit;
    /// Seconds until the hit effect of machine guns ends.
    float machineGunHitTick = 0;
    JetDamageState currentDamageState = JetDamageState::NoDamage;
    JetTrailState currentTrailState = JetTrailState::Default;
    Engine::Vector3 noseBefore;
    /// Smoothed turn rate in degrees per second.
    float turning = 0;
};

}  // namespace Stratolance::Match
