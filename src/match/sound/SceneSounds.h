#pragma once

#include <string>

#include "core/audio/AudioEvents.h"
#include "match/jets/player/AudioRange.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

/// Ambient sound of a map. Plays from some seconds after the start of a match until its end. The match may be loaded
/// after the map.
class MatchAmbientSound : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void ListenToMatch();

    std::string soundbank;
    uint32_t playAudioEvent = 0, stopAudioEvent = 0;
    /// Seconds.
    float delayToStart = 5;
    Engine::Subscription sceneLoaded;
    Engine::Subscriptions subscriptions;
};

/// Ambient sound that plays as long as its entity exists, even without a match.
class CustomAudioEvent : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override;
    void OnStart() override;
    void OnDestroy() override;

private:
    std::string soundbank;
    uint32_t playAudioEvent = 0, stopAudioEvent = 0;
    float delayToStart = 7;
};

/// Base class of components that replace one of the hangar's default sounds while they are enabled.
class HangarSoundSwitch : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;

protected:
    HangarSoundSwitch(float delay, uint32_t defaultStop) : delay(delay), defaultStop(defaultStop) {}

    std::string eventSoundBank;
    uint32_t newPlay = 0, newStop = 0;

private:
    Engine::Routine Replace();

    float delay;
    uint32_t defaultStop;
    Engine::RoutineHandle replacing;
};

class HangarAmbienceSwitch final : public HangarSoundSwitch {
public:
    HangarAmbienceSwitch() : HangarSoundSwitch(2.5f, AudioEvents::AmbStopHangar) {}
    void Describe(Engine::Fields& fields) override;
};
class HangarMusicSwitch final : public HangarSoundSwitch {
public:
    HangarMusicSwitch() : HangarSoundSwitch(8, AudioEvents::StopMusicHangar) {}
    void Describe(Engine::Fields& fields) override;
};

/// Sounds of a missile's flight and explosion. Needs an AudioCullingComponent and a DopplerComponent on its entity.
class MissileAudioSystem : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Explode();

    Companion<MissileComponent> missile{this};
    Companion<AudioCullingComponent> audioCulling{this};
    Companion<DopplerComponent> doppler{this};
    Engine::Subscription exploded;
};

}  // namespace Stratolance::Match
