#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// The view through the hall's gates: the quay, the sea and a passing ship.
class Shore final : public Engine::Component {
public:
    /// Name of the ship's model, such as "frigate" or "carrier".
    std::string ship = "frigate";
    /// Start and end of the ship's route. The speed is in metres per second.
    Engine::Vector3 from, to;
    float speed = 4;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> sailing;
    /// Metres of the route that the ship has covered.
    float sailed = 0;
};

}  // namespace Stratolance
