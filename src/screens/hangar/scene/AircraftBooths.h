#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/world/Routine.h"
#include "metagame/arena/ArenaMatch.h"

namespace Stratolance {

/// A visual effect that is shown for some time, or until it is stopped.
class BoothVFX {
public:
    /// Returns the effect's duration in seconds of scaled time: enableDuration divided by the world's time scale.
    float EnableDuration(Engine::World& world) const;
    bool IsPlaying() const { return isPlaying; }

    /// Starts the effect if it isn't playing. The host runs its timer, so the effect must not outlive the host.
    void Play(Engine::Component& host);
    /// Starts the effect and waits for its end. Doesn't wait if the effect repeats or is already playing.
    Engine::Routine Playing(Engine::Component& host);
    void Stop();

    void Describe(Engine::Fields& fields);

private:
    void Show(bool shown);

    Engine::Ref<Engine::Entity> effect;
    float enableDuration = 1;
    bool isLoop = false, isPlaying = false;
    Engine::RoutineHandle playing;
};

/// Shows one aircraft of an arena fight on a separate stage. The booth's camera renders it to a texture.
class AircraftBoothView final : public Engine::Component {
public:
    Engine::Ref<Engine::Entity> AircraftPivot;
    BoothVFX DodgeVFX, DamageLvl1VFX, DamageLvl2VFX, DamageLvl3VFX, ActiveTargetVFX, BigExplosionVFX, ActiveAttackerVFX,
        MissileAttackVFX;

    /// Sets the texture to which the booth's camera renders.
    void Setup(std::shared_ptr<Engine::Texture> renderTexture) { BoothCamera->target = std::move(renderTexture); }
    const std::shared_ptr<Engine::Texture>& BoothRenderTexture() const { return BoothCamera->target; }

    /// Calls attack with the next turn whenever the aircraft has loaded its weapons, which takes fireRate seconds.
    /// progress is called with the state of the loading, from 0 to 1. Loading stops while the sequence is paused.
    void StartAttackSequence(float fireRate, std::vector<TurnData> turns, std::function<void(const TurnData&)> attack,
                             std::function<void(float)> progress);
    void PauseAttackSequence() { attackSequencePaused = true; }
    void PlayAttackSequence() { attackSequencePaused = false; }

    /// Makes the aircraft rock and bob, as if in the wind.
    void StartIdleAnim(float tiltAngle, float bobHeight, float animationDuration, float speedMultiplier);
    Engine::Routine DestroyAircraft(float delayToStart);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Routine AttackSequence(float fireRate, std::vector<TurnData> turns,
                                   std::function<void(const TurnData&)> attack, std::function<void(float)> progress);

    Engine::Ref<Engine::Camera> BoothCamera;
    bool attackSequencePaused = false;
};

/// Creates the booths of an arena fight. They are far above the hangar, so that neither is visible from the other.
class AircraftBoothTable final : public Engine::Component {
public:
    AircraftBoothView& CreateBoothView(const std::string& playerId, const std::string& aircraftId);
    void Dismiss();

    /// Switches on the booths' light and switches off the camera of the hangar, or the reverse. Does nothing if the
    /// scene has no such light.
    void EnableLight(bool on);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> directionalLight;
    Engine::Ref<Engine::Camera> hallCamera;
    float spacing = 1000;
    Engine::Vector3 aircraftSpawnPos{0, 10000, 0};
    std::map<std::pair<std::string, std::string>, Engine::Ref<AircraftBoothView>> booths;
};

}  // namespace Stratolance
