#pragma once

#include <vector>

#include "engine/render/Particles.h"

namespace Stratolance::Match {

/// Shows one value from 0 to 1 by how fast one effect spins and how large another is.
class VfxClusterIndicatorControl final : public Engine::Component {
public:
    void SetLerpedThreshold(float value);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override { Show(); }

private:
    void Show();

    float lerpedThreshold = 0;
    Engine::Ref<Engine::ParticleSystem> speedMeter, proxRing;
    /// Degrees a second.
    float minRotation = 0, maxRotation = 1500;
    float minSize = 0, maxSize = 1;
};

/// Gives several particle effects the same random numbers, so that they fly alike.
class VfxRandomSeed final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("Psystems", effects)("playOnAwake", playOnAwake); }
    void OnCreate() override;

private:
    std::vector<Engine::Ref<Engine::ParticleSystem>> effects;
    bool playOnAwake = false;
};

/// Marks a direction for whoever makes content; the game shows nothing.
class ArrowGizmo : public Engine::Component {
public:
    Engine::Color color{1, 0, 0, 1};

    void Describe(Engine::Fields& fields) override { fields("color", color); }
};

}  // namespace Stratolance::Match
