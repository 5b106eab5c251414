#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// Creates the surroundings of the shelf with the player's lootboxes: an armoury with missiles on its walls, and a map
/// behind the officer. They are only visible from close up. places is the number of places on the shelf, distance the
/// metres from one place to the next.
Engine::Entity& MakeBoxRoom(Engine::Entity& shelf, int places, float distance);

}  // namespace Stratolance
