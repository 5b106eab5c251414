#pragma once

#include "core/audio/AudioEvents.h"
#include "match/control/ships/ShipKinds.h"
#include "match/jets/model/EngineAudioType.h"
#include "match/jets/player/AudioRange.h"

namespace Stratolance::Match {

/// The sounds of a ship: its explosions, and its engines while the camera is near.
class ShipAudioSystem : public Engine::Component {
public:
    static constexpr uint32_t SfxPassByExplosion = AudioEvents::SfxPassByExplosion,
                              SfxPlayUfoExplosion = AudioEvents::SfxPlayUfoExplosion;

    void ChangeEngineAudioType(EngineAudioType type);
    void ChangeExplosionAudioEvent(uint32_t event) { sfxPassByExplosion = event; }
    /// Return the sound events that start and stop the engines. 0 if ships have no engines of this type.
    uint32_t GetPlayEngineType() const;
    uint32_t GetStopEngineType() const;

    /// Selects the engine sound for the ship's type.
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void StartEngine();
    void StopEngine();
    void HandleDestroyed();
    void Post(uint32_t event);

    Companion<Ship> ship{this};
    Companion<AudioCullingComponent> audioCulling{this};
    EngineAudioType engineAudioType = EngineAudioType::AirplaneA;
    uint32_t sfxPassByExplosion = SfxPassByExplosion;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
