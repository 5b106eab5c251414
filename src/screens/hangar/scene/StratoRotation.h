#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// Lets the sky drift by, however slowly.
class StratoRotation final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("RotateSpeed", rotateSpeed); }
    void OnFrame() override;

private:
    float rotateSpeed = 1.2f;  // degrees a second
};

}  // namespace Stratolance
