#pragma once

#include "engine/world/Component.h"

namespace Stratolance {

/// The building in which the player's aircraft stands: an arched hall, open towards the sea on both sides, with a
/// polished floor, ribs of steel and lamps between them.
class HangarRoom final : public Engine::Component {
public:
    void OnCreate() override;
};

}  // namespace Stratolance
