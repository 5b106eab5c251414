#pragma once

#include "art/JetModel.h"
#include "engine/world/Entity.h"

namespace Stratolance {

/// Puts an aircraft on wheels: legs that fit its belly, and the doors that they came out of. Everything hangs below the
/// aircraft's own object. Returns how high that must stand above the floor.
float ShowLandingGear(const Art::JetRecipe& recipe, const Art::JetModel& model, Engine::Entity& aircraft);

}  // namespace Stratolance
