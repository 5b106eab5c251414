/*
 * Tells an aircraft when it comes within hearing range of the camera, and derives its Doppler
 * sound and fly-by sounds from the distance. AudioCullingComponent measures the distance in each
 * fixed step and raises an event when the range is entered or left. DopplerComponent listens to
 * both events, and starts measuring only after the aircraft has been in range for two seconds.
 */
#include "match/jets/player/AudioRange.h"

#include <limits>

#include "core/audio/AudioManager.h"
#include "match/jets/player/Cameras.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AudioCullingComponent, DopplerComponent> registered;

// AudioCullingComponent

void AudioCullingComponent::OnCreate() {
    auto& cameras = ComponentsContainer<MainCameraComponent>::ListIterator();
    if (!cameras.empty()) listener = cameras.front()->Owner().GetInChildren<Engine::AudioListener>(true);
}

float AudioCullingComponent::DistanceToListener() const {
    // Infinity counts as out of range, so without a listener the Doppler updates don't start. It
    // also leads Check into the branch that doesn't dereference the listener.
    if (!listener) return std::numeric_limits<float>::infinity();
    return Distance(Owner().Position(), listener->Owner().Position());
}

void AudioCullingComponent::OnFixedStep() {
    const bool inRange = DistanceToListener() <= CullingAudioDistance;
    if (inRange == isCullingActive) return;
    isCullingActive = inRange;
    (inRange ? OnEnableCulling : OnDisableCulling)();
}

// DopplerComponent

void DopplerComponent::SetupComponent(bool isOneShotTriggerEnabled, bool isCloserOneShotTriggerEnabled,
                                      int overrideTriggerDistance) {
    far.enabled = isOneShotTriggerEnabled;
    far.triggerDistance = overrideTriggerDistance;
    close.enabled = isCloserOneShotTriggerEnabled;
}

void DopplerComponent::OnEnable() {
    subscriptions += audioCullingComponent->OnEnableCulling.Subscribe([this] { Start(); });
    subscriptions += audioCullingComponent->OnDisableCulling.Subscribe([this] { Stop(); });
}

void DopplerComponent::OnDisable() {
    Stop();
    subscriptions.Clear();
}

void DopplerComponent::Start() {
    static constexpr auto Enable = [](bool& canUpdate) -> Engine::Routine {
        co_await Engine::Seconds{2};
        canUpdate = true;
    };
    starting.Stop();
    // Distances from an earlier visit are out of date and must not be compared with new ones.
    knownDistances = 0;
    starting = StartRoutine(Enable(canUpdate));
}

void DopplerComponent::Stop() {
    starting.Stop();
    canUpdate = false;
}

void DopplerComponent::OnFixedStep() {
    if (!canUpdate) return;
    if (health && !health->IsAlive()) {  // an invisible jet that waits for its return
        knownDistances = 0;
        return;
    }
    const float distance = audioCullingComponent->DistanceToListener();
    float& before = distances[size_t(knownDistances++) % distances.size()];
    // Five steps fill the array, and the sixth finds the distance of the first in its slot. Coming
    // from 400 to 397 metres in that time gives -3 / 5 = -0.6 per step, so approaching is
    // negative.
    if (knownDistances > int(distances.size())) {
        const float perStep = (distance - before) / float(distances.size());
        AudioManager::SetRtpcForEvent("doppler_relative_velocity", Engine::Clamp(perStep, -1.0f, 1.0f), &Owner());
    }
    before = distance;
    Check(far, distance);
    Check(close, distance);
}

void DopplerComponent::Check(FlyBy& flyBy, float distance) {
    static constexpr float SameWay = 0.75f;
    if (!flyBy.enabled) return;
    // With a trigger distance of 650, the sound is armed beyond 650 metres and played once inside.
    // If both face nearly the same way, within about 41 degrees, it stays armed and can still play
    // later in the same pass.
    if (distance > float(flyBy.triggerDistance)) {
        flyBy.armed = true;
    } else if (flyBy.armed &&
               Dot(Owner().Forward(), audioCullingComponent->GetListener()->Owner().Forward()) <= SameWay) {
        flyBy.armed = false;
        AudioManager::SendAudioEvent(flyBy.event, Owner());
    }
}

}  // namespace Stratolance::Match
