#pragma once

#include "art/Terrain.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// The ground's colours as seen from above, size × size pixels. Opacity is how much the ground glows by itself.
Picture PaintTerrain(const Terrain& terrain, int size);

/// How much of each surface there is: red grass, green rock, blue sand, opacity the top layer. They add up to 255.
Picture PaintTerrainLayers(const Terrain& terrain, int size);

}  // namespace Art
