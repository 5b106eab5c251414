#pragma once

#include "engine/world/Entity.h"

namespace Stratolance {

/// What stands around the shelf with the player's boxes and is seen only from near: an armoury with missiles on its
/// walls and a map of the front behind the officer. Places are so many metres apart.
Engine::Entity& MakeBoxRoom(Engine::Entity& shelf, int places, float distance);

}  // namespace Stratolance
