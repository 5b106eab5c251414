/*
 * Chooses the moments for the cockpit's spoken warnings. StartMatch subscribes to events of the
 * player's jet, such as missiles, locks, shots and revival, while OnFixedStep polls its physics
 * for stalls, low speed and low altitude. Both end in PlayVoiceOver, which lets one warning
 * through at a time.
 */
#include "match/sound/AircraftVoController.h"

#include <cmath>

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/GameUtils.h"
#include "data/match/VoiceOverData.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AircraftVoController> registered;

void AircraftVoController::PlayVoiceOver(std::string_view warning) {
    if (!Playing() || isEventPlaying) return;
    isEventPlaying = true;
    // The switch selects the spoken line, so it has to be set before the event is sent.
    AudioManager::SetSwitchForEvent("aircraft_vo", warning, &Owner());
    AudioManager::SendAudioEvent(AudioEvents::VoiceAircraftWarning, AudioManager::GetSoundObjectId(Owner()),
                                 [self = Engine::Ref(this)] {
                                     // The sound may end after this object is gone, hence the test
                                     // of the reference.
                                     if (self) self->isEventPlaying = false;
                                 });
}

void AircraftVoController::StartMatch() {
    const VoiceOverData& data = MatchConfigs().VoiceOver();
    JetSystemsController& jet = PlayerJet();
    auto& own = *jet.Get<TargetableComponent>();
    subscriptions += own.OnMissileAdded.Subscribe([this](MissileComponent& missile) {
        // While one missile is being tracked, further ones aren't announced. The pointer is only
        // compared, never dereferenced.
        if (reportedMissile) return;
        reportedMissile = &missile;
        PlayVoiceOver("missile");
    });
    subscriptions += own.OnMissileRemoved.Subscribe([this](MissileComponent& missile) {
        if (reportedMissile == &missile) reportedMissile = nullptr;
    });
    // The lambdas hold data by reference, so it has to outlive the subscriptions.
    const auto warn = [this, &data] {
        if (Now() < lockWarningAt) return;
        lockWarningAt = Now() + data.TargetWarning();
        PlayVoiceOver("caution");
    };
    subscriptions += own.OnTargetLockAdded.Subscribe(warn);
    // A lock that already exists at the start raises no event, so it is checked once here.
    if (own.HasLock()) warn();
    subscriptions += jet.Get<MissileReloadComponent>()->OnShot.Subscribe(
        [this, &data](const MissileReloadComponent::Slot& slot, TargetableComponent*) {
            // Only a shot that leaves its slot empty counts.
            if (!slot.Empty() || Now() < ammoWarningAt) return;
            ammoWarningAt = Now() + data.AmmoWarning();
            PlayVoiceOver("ammo");
        });
    subscriptions += jet.healthComponent->OnRevived.Subscribe([this] { PlayVoiceOver("systemonline"); });
}

void AircraftVoController::OnFixedStep() {
    if (!Playing()) return;
    const VoiceOverData& data = MatchConfigs().VoiceOver();
    const auto& physics = *PlayerJet().Get<PhysicsComponent>();

    const bool stalls = physics.stalling && !physics.paused;
    if (stalls && !stallStatus) {
        // Thrust is compared as a rounded percentage: 0.004 becomes 0 and gives "falling", 0.006
        // becomes 1 and gives "stall".
        const auto thrust = Engine::RoundHalfEven(double(PlayerJet().Get<InputComponent>()->buffer.thrust * 100));
        PlayVoiceOver(thrust < 1 ? "falling" : "stall");
    }
    // Updated before the speed check, so a stall that begins in this step already holds back the
    // engine warning.
    stallStatus = stalls;

    const bool slow =
        !physics.paused && Length(physics.velocity) / GameUtils::GameSpeedSlowdownFactor < float(data.WarningSpeed());
    // Sounds once per slow phase. During a stall it stays armed, and follows if the jet is still
    // slow afterwards.
    if (slow && canTriggerEngineWarning && !stallStatus) {
        canTriggerEngineWarning = false;
        PlayVoiceOver("engine");
    }
    if (!slow) canTriggerEngineWarning = true;

    const bool low = !physics.paused && PlayerJet().Owner().Position().y <= float(data.LowAltitude());
    if (low && !altitudeStatus) PlayVoiceOver("low");
    altitudeStatus = low;
}

}  // namespace Stratolance::Match
