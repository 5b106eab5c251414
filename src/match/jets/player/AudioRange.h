#pragma once

#include "core/audio/AudioEvents.h"
#include "engine/audio/SoundObject.h"
#include "engine/base/Event.h"
#include "match/jets/scene/Companion.h"

namespace Stratolance::Match {

/// Tells when its object comes within hearing of the match's camera, and when it leaves.
class AudioCullingComponent : public Engine::Component {
public:
    static constexpr float CullingAudioDistance = 1000;

    Engine::Event<> OnEnableCulling, OnDisableCulling;

    /// Null without a main camera.
    Engine::AudioListener* GetListener() const { return listener.Get(); }
    /// Far away when there is no listener.
    float DistanceToListener() const;

    void OnCreate() override;
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::AudioListener> listener;
    bool isCullingActive = false;
};

/// Changes an aircraft's sound with its speed towards the camera, and plays a sound when it flies by.
class DopplerComponent : public Engine::Component {
public:
    /// Which sounds it plays, the second one for close passes, and from what distance on the first.
    void SetupComponent(bool isOneShotTriggerEnabled, bool isCloserOneShotTriggerEnabled, int overrideTriggerDistance);

    void OnEnable() override;
    void OnFixedStep() override;
    void OnDisable() override;

private:
    struct FlyBy {
        bool enabled;
        int triggerDistance;
        uint32_t event;
        /// Until it is played; again as soon as the aircraft is out of reach.
        bool armed = true;
    };
    void Check(FlyBy& flyBy, float distance);
    void Start();
    void Stop();

    Companion<AudioCullingComponent> audioCullingComponent{this};
    FlyBy far{false, 650, AudioEvents::SfxPlayDoppler}, close{false, 150, AudioEvents::SfxPlayCloserDoppler};
    bool canUpdate = false;
    float previousDistance = 0;
    Engine::RoutineHandle starting;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
