#pragma once

#include "art/JetModel.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// Adds a landing gear that fits the aircraft's belly, with its doors, as a child of the aircraft. Returns the height
/// above the floor at which the aircraft must be placed.
float ShowLandingGear(const Art::JetRecipe& recipe, const Art::JetModel& model, Engine::Entity& aircraft);

}  // namespace Stratolance
