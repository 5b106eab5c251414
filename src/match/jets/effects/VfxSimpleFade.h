#pragma once

#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Runs the colour of its entity's renderer through a gradient each time the entity is activated.
class VfxSimpleFade final : public Engine::Component {
public:
    void Play();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override { ogScale = Owner().LocalScale(); }
    void OnEnable() override { Play(); }
    void OnLateFrame() override;

private:
    /// Duration of the gradient in seconds.
    float lifetime = 1;
    std::string colorName = "_Color";
    Engine::Color baseColor;
    Engine::Gradient colorOverLifetime;
    /// If true, each axis is scaled by a random factor between sizeMin and sizeMax.
    bool hasRandomSize = false;
    Engine::Vector3 sizeMin = Engine::Vector3::One, sizeMax = Engine::Vector3::One;
    bool isBillboard = false;

    Engine::Vector3 ogScale;
    float curLifetime = 0;
};

}  // namespace Stratolance::Match
