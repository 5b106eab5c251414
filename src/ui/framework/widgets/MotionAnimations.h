#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"

namespace Stratolance {

/// Rotates its entity continuously.
class RotateAnimation final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("revolutionTime", revolutionTime); }
    void OnEnable() override;
    void OnDisable() override { tween.Kill(); }

private:
    /// Seconds for one rotation. Negative values rotate the other way.
    float revolutionTime = 10;
    Engine::Tween tween;
};

/// Lets a reward's picture fly in an arc to the place where it is collected.
class ParticleCollectAnimation final : public Engine::Component {
public:
    static constexpr float JumpHeight = 100;

    /// Sets the picture. An empty sprite restores the default.
    void SetSprite(const Engine::Sprite& sprite);
    /// Starts the animation between two points in world space. duration is in seconds.
    void PlayAnimation(Engine::Vector3 start, Engine::Vector3 end, float duration);

    void Describe(Engine::Fields& fields) override { fields("particle", particle); }
    void OnEnable() override;
    void OnDisable() override { flight.Kill(); }

private:
    Engine::Ref<Engine::Image> particle;
    Engine::Sprite defaultSprite;
    Engine::Tween flight;
};

}  // namespace Stratolance
