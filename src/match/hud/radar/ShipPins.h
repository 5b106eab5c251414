#pragma once

#include "match/control/ships/Ship.h"
#include "match/hud/radar/RadarEntity.h"

namespace Stratolance::Match {

/// Shows all ships below its entity on the radars, with the icons that mark them as targets.
class ShipPins final : public Engine::Component {
public:
    void OnCreate() override;

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
