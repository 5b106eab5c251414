#pragma once

#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Debug option: draws the spheres that the player has to aim at to hit each visible enemy.
class TargetSpheres : public Engine::Component {
public:
    void OnLateFrame() override;

private:
    std::vector<Engine::Ref<Engine::Entity>> spheres;
};

}  // namespace Stratolance::Match
