#pragma once

#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

namespace Stratolance::Match {

/// Takes the colour of its object's renderer through a gradient, once each time the object is switched on.
class VfxSimpleFade final : public Engine::Component {
public:
    void Play();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override { ogScale = Owner().LocalScale(); }
    void OnEnable() override { Play(); }
    void OnLateFrame() override;

private:
    /// Seconds.
    float lifetime = 1;
    std::string colorName = "_Color";
    Engine::Color baseColor;
    Engine::Gradient colorOverLifetime;
    /// Between these shares of its own size, each axis by itself.
    bool hasRandomSize = false;
    Engine::Vector3 sizeMin = Engine::Vector3::One, sizeMax = Engine::Vector3::One;
    bool isBillboard = false;

    Engine::Vector3 ogScale;
    float curLifetime = 0;
};

}  // namespace Stratolance::Match
