#include "match/hud/radar/ShipPins.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ShipPins> registered;

void ShipPins::OnCreate() {
    for (Ship* ship : Owner().GetAllInChildren<Ship>(true)) {
        RadarEntity& pin = ship->Owner().GetOrAdd<RadarEntity>();
        pin.SetEnabled(false);  // enabled when the ship becomes a target
        pin.showOutOfRange = true;
        pin.scale = 1.2f;
        pin.SetFixedSprites(ship->GetShipIcon(true), ship->GetShipIcon(false));
        subscriptions += ship->OnPartDestroyed.Subscribe([&pin](const DamageSource*) { pin.FlashRadarPin(); });
        // Some ships have other icons during an event.
        subscriptions += ship->OnSpawned.Subscribe(
            [ship, &pin] { pin.SetFixedSprites(ship->GetShipIcon(true), ship->GetShipIcon(false)); });
    }
}

}  // namespace Stratolance::Match
