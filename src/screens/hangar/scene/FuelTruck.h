#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// Stands ready with its warning light on.
class FuelTruck final : public Engine::Component {
public:
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> beacon;
};

}  // namespace Stratolance
