#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// A parked fuel truck with a flashing warning light.
class FuelTruck final : public Engine::Component {
public:
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> beacon;
};

}  // namespace Stratolance
