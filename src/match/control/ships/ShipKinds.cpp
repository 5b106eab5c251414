/*
 * Decides what becomes of a ship after its destruction. A payload ship's entity is destroyed after
 * 8 seconds, while a skirmish ship is only deactivated after 0.3 seconds, so that it can be
 * revived for a later wave.
 */
#include "match/control/ships/ShipKinds.h"

#include <algorithm>

namespace Stratolance::Match {

const Engine::RegisterComponents<PayloadShip, SkirmishShip> registered;

// PayloadShip

static Engine::Routine Sink(Engine::Entity& ship) {
    co_await Engine::Seconds{8};
    ship.Destroy();
}

void PayloadShip::HandleDestroyed(const DamageSource* source) {
    sinking.Stop();
    sinking = StartRoutine(Sink(Owner()));
    Ship::HandleDestroyed(source);
}

// SkirmishShip

void SkirmishShip::Describe(Engine::Fields& fields) {
    Ship::Describe(fields);
    fields("shipType", type)("ufoAllyIcon", ufoAllyIcon)("ufoOpponentIcon", ufoOpponentIcon);
}

void SkirmishShip::Initialize(const ShipSetup& setup) {
    isUfo = type != SkirmishShipType::Battleship && std::ranges::count(setup.liveEvents, "Ufo") > 0;
    // Has to come before Ship::Initialize, which builds hull and parts from the model on its first
    // call.
    if (isUfo) SetModel("saucer");
    if (isUfo && !ufoAllyIcon.empty() && !ufoOpponentIcon.empty()) {
        objectiveComponent->OverrideIconSprites(ufoAllyIcon, ufoOpponentIcon);
    }
    Ship::Initialize(setup);
    reviveCount = 0;
}

void SkirmishShip::HandleRevived() {
    // A Leave that is still waiting would deactivate the ship again right after its revival.
    leaving.Stop();
    ++reviveCount;
    Ship::HandleRevived();
}

static Engine::Routine Leave(Engine::Entity& ship) {
    co_await Engine::Seconds{0.3f};
    ship.SetActive(false);
}

void SkirmishShip::HandleDestroyed(const DamageSource* source) {
    leaving = StartRoutine(Leave(Owner()));
    Ship::HandleDestroyed(source);
}

}  // namespace Stratolance::Match
