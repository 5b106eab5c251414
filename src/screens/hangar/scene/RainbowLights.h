#pragma once

#include "engine/render/Renderer.h"

namespace Stratolance {

/// Lets the light of the lamps beside it wander from one colour to another.
class RainbowLights final : public Engine::Component {
public:
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Color RandomColor();
    void Show();

    /// Its own: others may share the one that the lamps were made with.
    std::shared_ptr<Engine::Material> floorLightMaterial;
    Engine::Color currentTintColor{1, 0.91f, 0.78f, 1}, finalTintColor;
};

}  // namespace Stratolance
