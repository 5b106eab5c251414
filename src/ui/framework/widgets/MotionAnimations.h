#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"

namespace Stratolance {

/// Turns its object about its own axis, forever.
class RotateAnimation final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("revolutionTime", revolutionTime); }
    void OnEnable() override;
    void OnDisable() override { tween.Kill(); }

private:
    /// Seconds for a turn; backwards below 0.
    float revolutionTime = 10;
    Engine::Tween tween;
};

/// Throws a reward's picture in an arc to where it is collected.
class ParticleCollectAnimation final : public Engine::Component {
public:
    static constexpr float JumpHeight = 100;

    /// An empty one brings back the picture that the layout gives it.
    void SetSprite(const Engine::Sprite& sprite);
    /// Places in the world.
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
