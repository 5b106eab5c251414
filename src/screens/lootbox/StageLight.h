#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance {

/// Draws a glow: a soft disc, or rotating rays. It doesn't light other objects. It faces along its entity's z axis.
/// Timelines animate its brightness.
class StageLight final : public Engine::Component {
public:
    enum class Shape : uint8_t { Disc, Rays };

    void SetColor(Engine::Color color);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Shape shape = Shape::Disc;
    float brightness = 1;
    /// Rotation in degrees per second.
    float spin = 0;
    Engine::Color color;
    Engine::Ref<Engine::MeshRenderer> light;
};

}  // namespace Stratolance
