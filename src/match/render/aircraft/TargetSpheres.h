#pragma once

#include <vector>

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Shows developers how exactly the player has to aim at each enemy, as long as the debug options ask for it.
class TargetSpheres : public Engine::Component {
public:
    void OnLateFrame() override;

private:
    std::vector<Engine::Ref<Engine::Entity>> spheres;
};

}  // namespace Stratolance::Match
