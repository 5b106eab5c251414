#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance {

/// Slowly changes the colour of the lamps on this entity.
class RainbowLights final : public Engine::Component {
public:
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Color RandomColor();
    void Show();

    /// A copy of the lamps' material, because other lamps may share the original.
    std::shared_ptr<Engine::Material> floorLightMaterial;
    Engine::Color currentTintColor{1, 0.91f, 0.78f, 1}, finalTintColor;
};

}  // namespace Stratolance
