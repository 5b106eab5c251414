#pragma once

#include "engine/base/Picture.h"
#include "engine/generate/Terrain.h"

namespace Engine {

/// The ground's colours as seen from above, size × size pixels. Opacity is how much the ground glows by itself.
Picture PaintTerrain(const Terrain& terrain, int size);

/// How much of each surface there is: red grass, green rock, blue sand, opacity the top layer. They add up to 255.
Picture PaintTerrainLayers(const Terrain& terrain, int size);

}  // namespace Engine
