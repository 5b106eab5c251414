#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// Slowly rotates the sky.
class StratoRotation final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("RotateSpeed", rotateSpeed); }
    void OnFrame() override;

private:
    float rotateSpeed = 1.2f;  // degrees per second
};

}  // namespace Stratolance
