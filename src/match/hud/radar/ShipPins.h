#pragma once

#include "match/control/ships/Ship.h"
#include "match/hud/radar/RadarEntity.h"

namespace Stratolance::Match {

/// Puts all ships below its object on the radars, with the pictures by which they are marked as targets.
class ShipPins final : public Engine::Component {
public:
    void OnCreate() override;

private:
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
