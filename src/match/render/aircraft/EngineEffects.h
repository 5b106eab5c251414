#pragma once

#include "engine/render/Particles.h"
#include "match/render/aircraft/AircraftLook.h"

namespace Stratolance::Match {

/// Flame of one engine, and its smoke while the jet slows down.
class AfterburnerEffect : public Engine::Component {
public:
    /// Sets the size. radius is the nozzle's, in metres.
    void Setup(float radius);
    /// Sets the flame's length and brightness, from 0 to 1.
    void SetAfterburnerIntensity(float intensity);
    /// Shows or hides the smoke that appears while the air brakes are extended.
    void SetThinSmoke(bool on);
    /// Emits a puff of smoke if the throttle is reduced quickly.
    void SetThickSmoke(float currentThrust, float thrustChangeSpeed);
    void SetPause(bool pause);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::MeshRenderer> flame;
    Engine::Ref<Engine::ParticleSystem> thinSmoke, thickSmoke;
    /// Decrease of the throttle per second that causes a puff.
    float thickSmokeThreshold = 0.5f;
    Engine::Block shown;
};

/// Creates an effect for each engine of the aircraft. look is the entity that shows the aircraft.
std::vector<Engine::Ref<AfterburnerEffect>> ShowAfterburners(const AircraftShape& shape, Engine::Entity& look);

/// Muzzle flash of one gun. Its entity is active only during the flash.
class MuzzleFlashVisual : public Engine::Component {
public:
    void Flash();
    void OnFrame() override;

private:
    float flashTimer = 0;
};

}  // namespace Stratolance::Match
