#pragma once

#include <vector>

#include "engine/render/Particles.h"

namespace Stratolance::Match {

/// Shows a value from 0 to 1 as the rotation speed of one particle effect and the size of another.
class VfxClusterIndicatorControl final : public Engine::Component {
public:
    void SetLerpedThreshold(float value);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override { Show(); }

private:
    void Show();

    float lerpedThreshold = 0;
    Engine::Ref<Engine::ParticleSystem> speedMeter, proxRing;
    /// Degrees per second.
    float minRotation = 0, maxRotation = 1500;
    float minSize = 0, maxSize = 1;
};

/// Gives several particle effects the same random seed, so that their particles move alike.
class VfxRandomSeed final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("Psystems", effects)("playOnAwake", playOnAwake); }
    void OnCreate() override;

private:
    std::vector<Engine::Ref<Engine::ParticleSystem>> effects;
    bool playOnAwake = false;
};

/// Marks a direction in a scene file for its author. The game doesn't show it.
class ArrowGizmo : public Engine::Component {
public:
    Engine::Color color{1, 0, 0, 1};

    void Describe(Engine::Fields& fields) override { fields("color", color); }
};

}  // namespace Stratolance::Match
