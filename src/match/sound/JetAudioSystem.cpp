#include "match/sound/JetAudioSystem.h"

#include <cmath>

#include "core/audio/AudioManager.h"
#include "data/match/MissileData.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/jets/weapons/MissileTemplateData.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<JetAudioSystem> registered;

namespace {

// Events of the sound project
constexpr uint32_t AirBrakeOn = 1439945259, AirBrakeOff = 3643338029;
constexpr uint32_t BigHit = 1656671036, BulletHit = 1587611772, JetHit = 638682648;
constexpr uint32_t MissileLaunch = 3932056614;
constexpr uint32_t FlareDropped = 2112726472, ChaffDropped = 308041806, ChaffEnds = 2480668032;
constexpr uint32_t TargetLocked = 3382220426, Respawn = 2445154067;
constexpr uint32_t OwnJetDestroyed = 2618268413, OtherJetDestroyed = 3680064991, JetDestroyed = 22289112;

struct StartStop {
    uint32_t start = 0, stop = 0;
};
constexpr StartStop OwnGun{4247610738, 1715819636}, OtherGun{3878310011, 916382757};

StartStop EngineEvents(EngineAudioType type, bool own) {
    switch (type) {
        case EngineAudioType::OneEngineLarge:
            return own ? StartStop{1449451828, 2937581470} : StartStop{2507125105, 3004157759};
        case EngineAudioType::OneEngineSmall:
            return own ? StartStop{1449451831, 2937581469} : StartStop{2507125105, 3004157759};
        case EngineAudioType::TwoEngineLarge:
            return own ? StartStop{2656400789, 40679891} : StartStop{4258691558, 704582136};
        case EngineAudioType::TwoEngineSmall:
            return own ? StartStop{2656400790, 40679888} : StartStop{4258691558, 704582136};
        default:
            return {};
    }
}

void SetPlayerState(std::string_view state) {
    AudioManager::SetStateForEvent("player_state", state);
}

}  // namespace

void JetAudioSystem::Post(uint32_t event) {
    AudioManager::SendAudioEvent(event, Owner());
}

void JetAudioSystem::SetParameter(std::string_view name, float value) {
    AudioManager::SetRtpcForEvent(name, value, &Owner());
    AudioManager::SetRtpcForEvent(name, value);
}

void JetAudioSystem::SystemSetup() {
    engineType = gameplayJetData->aircraftVisual->EngineAudioType();
    lasting += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { HandleDestroyed(); });
    lasting += Get<MachineGunSystem>()->OnShootingChanged.Subscribe([this](bool shoots) {
        const StartStop gun = IsOwn() ? OwnGun : OtherGun;
        if (Enabled() || !shoots) Post(shoots ? gun.start : gun.stop);
    });
    if (IsOwn()) return ListenToOwnJet();
    lasting += healthComponent->OnRevived.Subscribe([this] {
        if (audioCullingComponent->DistanceToListener() < AudioCullingComponent::CullingAudioDistance) PlayJetEngine();
    });
    constexpr int OneShotDopplerTriggerDistance = 500;
    dopplerComponent->SetupComponent(true, true, OneShotDopplerTriggerDistance);
}

void JetAudioSystem::ListenToOwnJet() {
    AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupSurfaceType, AudioManager::SwitchSurfaceTypeMetal,
                                    &Owner());
    lasting += healthComponent->OnRevived.Subscribe([this] {
        SetPlayerState("alive");
        AudioManager::SendAudioEvent(Respawn);
        PlayJetEngine();
    });
    lasting +=
        healthComponent->OnDamaged.Subscribe([this](const DamageSource* source, float) { HandleDamaged(source); });
    lasting += Get<MachineGunSystem>()->OnBulletHit.Subscribe([this] { Post(BulletHit); });
    lasting += Get<JetMissileSystem>()->OnShot.Subscribe([this](MissileComponent& missile, int32_t) {
        const uint32_t own = missile.templates ? missile.templates->castSfxEvent : 0;
        AudioManager::SetRtpcForEvent(AudioManager::RtpcMissileMultiplier,
                                      Engine::Clamp(missile.config->damage, 1.0f, 2.0f), &Owner());
        Post(own ? own : MissileLaunch);
    });
    auto& enhancements = *Get<JetEnhancementSystem>();
    lasting += enhancements.OnEnhancementActivated.Subscribe([this](const std::string&, IEnhancementEffect* effect) {
        if (effect) Post(effect->CastSfxId());
    });
    lasting += enhancements.OnEnhancementDeactivated.Subscribe([this](const std::string&, IEnhancementEffect* effect) {
        if (effect) Post(effect->StopSfxId());
    });
    lasting += Get<TargetComponent>()->Locked.Subscribe(
        [](TargetableComponent*) { AudioManager::SendAudioEvent(TargetLocked); });
    auto& countermeasures = *Get<CountermeasureComponent>();
    lasting += countermeasures.OnShot.Subscribe([this](const std::string& id) { HandleCountermeasure(id, false); });
    lasting += countermeasures.OnFinished.Subscribe([this](const std::string& id) { HandleCountermeasure(id, true); });
}

void JetAudioSystem::HandleCountermeasure(const std::string& id, bool isOver) {
    const bool isChaff = id.starts_with("chaff");
    if (isOver) return Post(isChaff ? ChaffEnds : 0);
    Post(isChaff ? ChaffDropped : FlareDropped);
}

void JetAudioSystem::HandleDamaged(const DamageSource* source) {
    switch (source ? source->damageType : DamageType::None) {
        case DamageType::Missile:
        case DamageType::AreaExplosion:
            Post(BigHit);
            return Post(JetHit);
        case DamageType::MachineGun:
            Post(BulletHit);
            return Post(JetHit);
        case DamageType::JetCollision:
            return Post(BigHit);
        default:
            return;
    }
}

void JetAudioSystem::HandleDestroyed() {
    if (IsOwn()) {
        playerInsideCloud = false;
        AudioManager::SendAudioEvent(OwnJetDestroyed);
        SetPlayerState("dead");
    } else {
        Post(OtherJetDestroyed);
    }
    Post(JetDestroyed);
    StopJetEngine();
}

// Engines

void JetAudioSystem::PlayJetEngine() {
    if (!Enabled() || std::exchange(engineRuns, true)) return;
    if (IsOwn()) {
        SetPlayerState("alive");
    } else {
        AudioManager::IncreaseJetEnginesCount();
    }
    Post(EngineEvents(engineType, IsOwn()).start);
}

void JetAudioSystem::StopJetEngine() {
    if (!std::exchange(engineRuns, false)) return;
    Post(EngineEvents(engineType, IsOwn()).stop);
    if (!IsOwn()) return AudioManager::DecreaseJetEnginesCount();
    Post(*AudioManager::CurrentStopWind);
    SetBraking(false);
}

void JetAudioSystem::OnEnable() {
    if (IsOwn()) return PlayJetEngine();
    subscriptions += audioCullingComponent->OnEnableCulling.Subscribe([this] {
        if (healthComponent->IsAlive()) PlayJetEngine();
    });
    subscriptions += audioCullingComponent->OnDisableCulling.Subscribe([this] { StopJetEngine(); });
    audioCullingComponent->SetEnabled(true);
    dopplerComponent->SetEnabled(true);
}

void JetAudioSystem::OnDisable() {
    JetSystem::OnDisable();
    StopJetEngine();
    if (IsOwn()) return;
    audioCullingComponent->SetEnabled(false);
    dopplerComponent->SetEnabled(false);
}

void JetAudioSystem::OnDestroy() {
    if (IsOwn()) SetPlayerState("alive");
}

// Every frame

void JetAudioSystem::OnFrame() {
    if (!IsOwn()) return;
    const auto& controls = inputComponent->buffer;
    const float movement = controls.steerActive ? std::min(Length(controls.steerDirection), 1.0f) : 0;
    SetParameter(AudioManager::RtpcJetDirection, movement);
    SetParameter(AudioManager::RtpcJetSlowSnap, movement);
    SetParameter(AudioManager::RtpcJetVelocity,
                 100 * Length(physicsComponent->velocity) / std::max(physicsComponent->speedMax, 1.0f));
    SetBraking(controls.braking && healthComponent->IsAlive());
    SetParameter(AudioManager::RtpcJetPropulsion,
                 controls.braking ? 0 : float(Engine::RoundHalfEven(double(controls.thrust * 100))));
    if (healthComponent->IsAlive()) SetInsideCloud(targetableComponent->insideCloud);
}

void JetAudioSystem::SetBraking(bool value) {
    if (std::exchange(isBraking, value) != value) Post(value ? AirBrakeOn : AirBrakeOff);
}

void JetAudioSystem::SetInsideCloud(bool value) {
    if (std::exchange(playerInsideCloud, value) == value) return;
    SetPlayerState(value ? "cloud" : "alive");
    Post(value ? *AudioManager::CurrentPlayWind : *AudioManager::CurrentStopWind);
}

}  // namespace Stratolance::Match
