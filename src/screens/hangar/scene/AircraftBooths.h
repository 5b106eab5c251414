#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/world/Routine.h"
#include "metagame/arena/ArenaMatch.h"

namespace Stratolance {

/// Something that is seen for a while, or until it is stopped.
class BoothVFX {
public:
    /// On the scaled clock, at its present speed.
    float EnableDuration(Engine::World& world) const;
    bool IsPlaying() const { return isPlaying; }

    /// The host's end is the effect's too.
    void Play(Engine::Component& host);
    /// To wait for it. Over at once if it repeats, or plays already.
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

/// One aircraft of a fight in the arena on a small stage of its own, filmed by a camera of its own.
class AircraftBoothView final : public Engine::Component {
public:
    Engine::Ref<Engine::Entity> AircraftPivot;
    BoothVFX DodgeVFX, DamageLvl1VFX, DamageLvl2VFX, DamageLvl3VFX, ActiveTargetVFX, BigExplosionVFX, ActiveAttackerVFX,
        MissileAttackVFX;

    /// The camera draws into it.
    void Setup(std::shared_ptr<Engine::Texture> renderTexture) { BoothCamera->target = std::move(renderTexture); }
    const std::shared_ptr<Engine::Texture>& BoothRenderTexture() const { return BoothCamera->target; }

    /// Hands over a turn whenever it has loaded its weapons, which takes so many seconds; the progress goes from 0
    /// to 1. Paused, it loads nothing.
    void StartAttackSequence(float fireRate, std::vector<TurnData> turns, std::function<void(const TurnData&)> attack,
                             std::function<void(float)> progress);
    void PauseAttackSequence() { attackSequencePaused = true; }
    void PlayAttackSequence() { attackSequencePaused = false; }

    /// It rocks and bobs in the wind.
    void StartIdleAnim(float tiltAngle, float bobHeight, float animationDuration, float speedMultiplier);
    Engine::Routine DestroyAircraft(float delayToStart);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Routine AttackSequence(float fireRate, std::vector<TurnData> turns,
                                   std::function<void(const TurnData&)> attack, std::function<void(float)> progress);

    Engine::Ref<Engine::Camera> BoothCamera;
    bool attackSequencePaused = false;
};

/// Sets up the booths of a fight, far above the hangar.
class AircraftBoothTable final : public Engine::Component {
public:
    AircraftBoothView& CreateBoothView(const std::string& playerId, const std::string& aircraftId);
    void Dismiss();

    /// The booths' own, if there is one. With it comes the sky, in place of the hall.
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
