/*
 * Plays the sounds of one jet: engine, gun, hits, weapons and destruction. SystemSetup subscribes
 * to the jet's events, and the player's own jet gets many more of them through ListenToOwnJet. The
 * engine of another jet also depends on the culling component, which starts and stops it by
 * distance. OnFrame feeds the own jet's controls and speed to the audio engine. The flags
 * engineRuns, isBraking and playerInsideCloud make sure that lasting sounds are started and
 * stopped only on a change.
 */
#include "match/sound/JetAudioSystem.h"

#include <cmath>

#include "core/audio/AudioManager.h"
#include "data/items/ConsumableCollection.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/jets/weapons/MissileTemplateData.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetAudioSystem> registered;

namespace {

// Audio events
constexpr uint32_t BigHit = AudioEvents::SfxExplosion;
constexpr uint32_t OtherJetDestroyed = AudioEvents::SfxPassByExplosion;

// Events of a sound that lasts until it is stopped, so both have to be posted for the same jet.
// Zero means that there is none.
struct StartStop {
    uint32_t start = 0, stop = 0;
};
constexpr StartStop OwnGun{AudioEvents::GunOn, AudioEvents::GunOff},
    OtherGun{AudioEvents::OtherGunOn, AudioEvents::OtherGunOff};

// Other jets differ only by their number of engines: OneEngineLarge and OneEngineSmall both give
// OtherEngine. Start and stop must be looked up with the same arguments, or the stop event won't
// match the running sound.
StartStop EngineEvents(EngineAudioType type, bool own) {
    switch (type) {
        case EngineAudioType::OneEngineLarge:
            return own ? StartStop{AudioEvents::OwnEngineLarge, AudioEvents::StopOwnEngineLarge}
                       : StartStop{AudioEvents::OtherEngine, AudioEvents::StopOtherEngine};
        case EngineAudioType::OneEngineSmall:
            return own ? StartStop{AudioEvents::OwnEngineSmall, AudioEvents::StopOwnEngineSmall}
                       : StartStop{AudioEvents::OtherEngine, AudioEvents::StopOtherEngine};
        case EngineAudioType::TwoEngineLarge:
            return own ? StartStop{AudioEvents::OwnEnginesLarge, AudioEvents::StopOwnEnginesLarge}
                       : StartStop{AudioEvents::OtherEngines, AudioEvents::StopOtherEngines};
        case EngineAudioType::TwoEngineSmall:
            return own ? StartStop{AudioEvents::OwnEnginesSmall, AudioEvents::StopOwnEnginesSmall}
                       : StartStop{AudioEvents::OtherEngines, AudioEvents::StopOtherEngines};
        default:
            return {};
    }
}

void SetPlayerState(std::string_view state) {
    AudioManager::SetStateForEvent("player_state", state);
}

}  // namespace

// Ties the event to this jet. Sounds such as Respawn or TargetLocked are sent without an owner
// instead.
void JetAudioSystem::Post(uint32_t event) {
    AudioManager::SendAudioEvent(event, Owner());
}

// Sets the value for this jet and once more without an object, as this class sends events of both
// kinds.
void JetAudioSystem::SetParameter(std::string_view name, float value) {
    AudioManager::SetRtpcForEvent(name, value, &Owner());
    AudioManager::SetRtpcForEvent(name, value);
}

void JetAudioSystem::SystemSetup() {
    // Has to be known before the first PlayJetEngine, which selects its events by this type.
    engineType = gameplayJetData->aircraftVisual->EngineAudioType();
    lasting += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { HandleDestroyed(); });
    lasting += Get<MachineGunSystem>()->OnShootingChanged.Subscribe([this](bool shoots) {
        const StartStop gun = IsOwn() ? OwnGun : OtherGun;
        // A stop is posted even while the system is disabled, otherwise a gun that was already
        // firing would stay audible.
        if (Enabled() || !shoots) Post(shoots ? gun.start : gun.stop);
    });
    // The rest of the setup concerns only other jets.
    if (IsOwn()) return ListenToOwnJet();
    lasting += healthComponent->OnRevived.Subscribe([this] {
        // Beyond the culling distance the engine stays silent after a revival. OnEnableCulling can
        // start it later.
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
        AudioManager::SendAudioEvent(AudioEvents::Respawn);
        PlayJetEngine();
    });
    lasting +=
        healthComponent->OnDamaged.Subscribe([this](const DamageSource* source, float) { HandleDamaged(source); });
    lasting += Get<MachineGunSystem>()->OnBulletHit.Subscribe([this] { Post(AudioEvents::BulletHit); });
    lasting += Get<JetMissileSystem>()->OnShot.Subscribe([this](MissileComponent& missile, int32_t) {
        // A missile may have a launch sound of its own. Without templates, or with an event of 0,
        // the general one is used.
        const uint32_t own = missile.templates ? missile.templates->castSfxEvent : 0;
        // Set before the launch event so that it applies to it. Damage of 0.5 gives 1, 1.5 stays
        // 1.5, and 3 gives 2.
        AudioManager::SetRtpcForEvent(AudioManager::RtpcMissileMultiplier,
                                      Engine::Clamp(missile.config->damage, 1.0f, 2.0f), &Owner());
        Post(own ? own : AudioEvents::MissileLaunch);
    });
    auto& enhancements = *Get<JetEnhancementSystem>();
    lasting += enhancements.OnEnhancementActivated.Subscribe([this](const std::string&, IEnhancementEffect* effect) {
        if (effect) Post(effect->CastSfxId());
    });
    lasting += enhancements.OnEnhancementDeactivated.Subscribe([this](const std::string&, IEnhancementEffect* effect) {
        // A destroyed jet gets no closing sound for its enhancements.
        if (effect && healthComponent->IsAlive()) Post(effect->StopSfxId());
    });
    lasting += Get<TargetComponent>()->Locked.Subscribe(
        [](TargetableComponent*) { AudioManager::SendAudioEvent(AudioEvents::TargetLocked); });
    auto& countermeasures = *Get<CountermeasureComponent>();
    lasting += countermeasures.OnShot.Subscribe([this](const std::string& id) { HandleCountermeasure(id, false); });
    lasting += countermeasures.OnFinished.Subscribe([this](const std::string& id) { HandleCountermeasure(id, true); });
}

void JetAudioSystem::HandleCountermeasure(const std::string& id, bool isOver) {
    // The effect is looked up by the id without its tier, so all tiers of a countermeasure sound
    // alike.
    const auto effect = CountermeasureType::EffectOf(Consumable::RemoveTierFromId(id));
    const bool hides = effect == CountermeasureEffect::Hide;
    // Only hiding countermeasures have a sound for their end; for others the event is 0.
    if (isOver) return Post(hides ? AudioEvents::ChaffEnds : 0);
    Post(hides ? AudioEvents::ChaffDropped : AudioEvents::FlareDropped);
}

void JetAudioSystem::HandleDamaged(const DamageSource* source) {
    // Damage without a source is treated as None and stays silent.
    switch (source ? source->damageType : DamageType::None) {
        case DamageType::Missile:
        case DamageType::AreaExplosion:
            Post(BigHit);
            return Post(AudioEvents::JetHit);
        case DamageType::MachineGun:
            Post(AudioEvents::BulletHit);
            return Post(AudioEvents::JetHit);
        case DamageType::JetCollision:
            return Post(BigHit);
        default:
            return;
    }
}

void JetAudioSystem::HandleDestroyed() {
    if (IsOwn()) {
        // Reset directly, because SetInsideCloud would set the state to "alive". StopJetEngine
        // below stops the wind. With the flag cleared, a jet that revives inside a cloud counts as
        // entering it again.
        playerInsideCloud = false;
        AudioManager::SendAudioEvent(AudioEvents::OwnJetDestroyed);
        SetPlayerState("dead");
    } else {
        Post(OtherJetDestroyed);
    }
    Post(AudioEvents::JetDestroyed);
    StopJetEngine();
}

// Engines

void JetAudioSystem::PlayJetEngine() {
    // The order matters: a disabled system returns before engineRuns is set, so a later call can
    // still start the engine. Repeated calls, for instance from a revival and from culling, have
    // no effect and don't count the engine twice.
    if (!Enabled() || std::exchange(engineRuns, true)) return;
    if (IsOwn()) {
        SetPlayerState("alive");
    } else {
        // Counts the running engines of other jets. StopJetEngine takes each one off again,
        // guarded by the same flag.
        AudioManager::IncreaseJetEnginesCount();
    }
    Post(EngineEvents(engineType, IsOwn()).start);
}

void JetAudioSystem::StopJetEngine() {
    if (!std::exchange(engineRuns, false)) return;
    Post(EngineEvents(engineType, IsOwn()).stop);
    if (!IsOwn()) return AudioManager::DecreaseJetEnginesCount();
    // The wind of a cloud ends together with the own engine.
    Post(*AudioManager::CurrentStopWind);
    // Posts the event for the released air brake only if the brake was on.
    SetBraking(false);
}

void JetAudioSystem::OnEnable() {
    if (IsOwn()) return PlayJetEngine();
    // Despite the names, OnEnableCulling makes the jet audible and OnDisableCulling silences it.
    // Both are subscribed before the component is enabled, so no event from enabling it is missed.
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
    // The player state belongs to no single jet. If the jet is removed while destroyed, "dead"
    // would otherwise remain in force.
    if (IsOwn()) SetPlayerState("alive");
}

// Updated in every frame

void JetAudioSystem::OnFrame() {
    if (!IsOwn()) return;
    const auto& controls = inputComponent->buffer;
    // Steering strength from 0 to 1; longer input vectors are cut to 1.
    const float movement = controls.steerActive ? std::min(Length(controls.steerDirection), 1.0f) : 0;
    SetParameter(AudioManager::RtpcJetDirection, movement);
    SetParameter(AudioManager::RtpcJetSlowSnap, movement);
    // Speed as a percentage of the maximum: 150 of 300 gives 50. The lower bound of 1 prevents a
    // division by zero.
    SetParameter(AudioManager::RtpcJetVelocity,
                 100 * Length(physicsComponent->velocity) / std::max(physicsComponent->speedMax, 1.0f));
    SetBraking(controls.braking && healthComponent->IsAlive());
    // Thrust as a whole percentage, with halves rounded to the even number: 0.125 gives 12.
    // Braking counts as no thrust.
    SetParameter(AudioManager::RtpcJetPropulsion,
                 controls.braking ? 0 : float(Engine::RoundHalfEven(double(controls.thrust * 100))));
    // Skipped for a destroyed jet, because a change would replace the player state "dead".
    if (healthComponent->IsAlive()) SetInsideCloud(targetableComponent->insideCloud);
}

void JetAudioSystem::SetBraking(bool value) {
    // exchange returns the previous value, so holding the brake posts one event and not one per
    // frame.
    if (std::exchange(isBraking, value) != value) Post(value ? AudioEvents::AirBrakeOn : AudioEvents::AirBrakeOff);
}

void JetAudioSystem::SetInsideCloud(bool value) {
    if (std::exchange(playerInsideCloud, value) == value) return;
    SetPlayerState(value ? "cloud" : "alive");
    // The wind events are read at this moment, so the current choice in AudioManager applies.
    Post(value ? *AudioManager::CurrentPlayWind : *AudioManager::CurrentStopWind);
}

}  // namespace Stratolance::Match
