#pragma once

#include <cstdint>

#include "art/Props.h"
#include "engine/generate/MeshBuilder.h"

namespace Art {

/// A rock that the sea has cut off from the land: broken walls with ledges, over a notch that the waves have worn, with
/// smaller ones beside it and boulders around its foot. 100 metres high; each shape is another one.
void AddSeaStack(MeshBuilder& mesh, uint32_t shape, Color rock, PropView view);
/// Where trees can stand on it.
std::vector<Vector3> SeaStackTops(uint32_t shape);

}  // namespace Art
