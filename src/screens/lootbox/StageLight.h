#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance {

/// Light that is itself seen: a soft disc, or rays that turn. It faces along its entity's z axis; timelines brighten it.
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
    /// Degrees a second
    float spin = 0;
    Engine::Color color;
    Engine::Ref<Engine::MeshRenderer> light;
};

}  // namespace Stratolance
