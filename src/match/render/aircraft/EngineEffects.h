#pragma once

#include "engine/render/Particles.h"
#include "match/render/aircraft/AircraftLook.h"

namespace Stratolance::Match {

/// The flame of one engine, and its smoke while the jet slows down.
class AfterburnerEffect : public Engine::Component {
public:
    /// Of the nozzle, in metres.
    void Setup(float radius);
    /// 0 to 1.
    void SetAfterburnerIntensity(float intensity);
    /// While the air brakes are out.
    void SetThinSmoke(bool on);
    /// A puff when the throttle is cut quickly.
    void SetThickSmoke(float currentThrust, float thrustChangeSpeed);
    void SetPause(bool pause);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::MeshRenderer> flame;
    Engine::Ref<Engine::ParticleSystem> thinSmoke, thickSmoke;
    /// Loss of throttle per second.
    float thickSmokeThreshold = 0.5f;
    Engine::Block shown;
};

/// One for each of an aircraft's engines, below the object that shows it.
std::vector<Engine::Ref<AfterburnerEffect>> ShowAfterburners(const AircraftShape& shape, Engine::Entity& look);

/// The flash of one gun. Its object is only active for a moment.
class MuzzleFlashVisual : public Engine::Component {
public:
    void Flash();
    void OnFrame() override;

private:
    float flashTimer = 0;
};

}  // namespace Stratolance::Match
