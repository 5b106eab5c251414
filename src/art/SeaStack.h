#pragma once

#include <cstdint>

#include "art/Props.h"
#include "engine/generate/MeshBuilder.h"

namespace Art {

/// Adds a rock that the sea has cut off from the land: broken walls with ledges above a notch worn by the waves,
/// smaller rocks beside it, and boulders around its foot. It is 100 metres high, and each shape looks different.
void AddSeaStack(MeshBuilder& mesh, uint32_t shape, Color rock, PropView view);
/// Returns the points at which trees can stand on it.
std::vector<Vector3> SeaStackTops(uint32_t shape);

}  // namespace Art
