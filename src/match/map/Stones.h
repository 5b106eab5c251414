#pragma once

#include <memory>

#include "art/Terrain.h"
#include "engine/physics/StaticShapes.h"

namespace Stratolance::Match {

/// Returns all rocks, arches and sea stacks of a map as one mesh, so that a match needs one collider for them.
std::shared_ptr<const Engine::CollisionMesh> MakeStones(const Art::Terrain& terrain);

}  // namespace Stratolance::Match
