#pragma once

#include <array>

#include "core/audio/AudioEvents.h"
#include "engine/audio/SoundObject.h"
#include "engine/base/Event.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/state/HealthComponent.h"

namespace Stratolance::Match {

/// Raises OnEnableCulling when its entity comes within hearing distance of the match's camera, and OnDisableCulling
/// when it leaves.
class AudioCullingComponent : public Engine::Component {
public:
    static constexpr float CullingAudioDistance = 1000;

    Engine::Event<> OnEnableCulling, OnDisableCulling;

    /// Null if there is no main camera.
    Engine::AudioListener* GetListener() const { return listener.Get(); }
    /// Infinite if there is no listener.
    float DistanceToListener() const;

    void OnCreate() override;
    void OnFixedStep() override;
    void OnDisable() override { isCullingActive = false; }

private:
    Engine::Ref<Engine::AudioListener> listener;
    bool isCullingActive = false;
};

/// Changes an aircraft's sound with its speed relative to the camera, and plays a sound when it flies past.
class DopplerComponent : public Engine::Component {
public:
    /// Chooses which fly-by sounds are played: isOneShotTriggerEnabled for distant passes,
    /// isCloserOneShotTriggerEnabled for close ones. overrideTriggerDistance is the distance in metres that triggers
    /// the sound for distant passes.
    void SetupComponent(bool isOneShotTriggerEnabled, bool isCloserOneShotTriggerEnabled, int overrideTriggerDistance);

    void OnEnable() override;
    void OnFixedStep() override;
    void OnDisable() override;

private:
    struct FlyBy {
        bool enabled;
        int triggerDistance;
        uint32_t event;
        /// True if the sound can be played. It is played once each time the aircraft comes within range.
        bool armed = true;
    };
    void Check(FlyBy& flyBy, float distance);
    void Start();
    void Stop();

    Companion<AudioCullingComponent> audioCullingComponent{this};
    /// Null on missiles.
    Companion<HealthComponent> health{this};
    FlyBy far{false, 650, AudioEvents::SfxPlayDoppler}, close{false, 150, AudioEvents::SfxPlayCloserDoppler};
    bool canUpdate = false;
    /// Distances to the listener in the last five steps, in turn. Jets move in ticks of 25 ms, so the speed is only
    /// steady over 0.1 seconds: four ticks or five steps.
    std::array<float, 5> distances{};
    /// Number of steps since the distances became valid.
    int knownDistances = 0;
    Engine::RoutineHandle starting;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
