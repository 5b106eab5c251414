#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// What one sees through the hall's gates: the quay, the sea, and a ship that passes by.
class Shore final : public Engine::Component {
public:
    /// "frigate", "carrier" and so on.
    std::string ship = "frigate";
    /// Where it sails, and how fast.
    Engine::Vector3 from, to;
    float speed = 4;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Entity> sailing;
    /// Of its way, in metres.
    float sailed = 0;
};

}  // namespace Stratolance
