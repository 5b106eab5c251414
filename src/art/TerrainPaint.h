#pragma once

#include "art/Terrain.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// The ground's colours as seen from above, size × size pixels. Opacity is how much the ground glows by itself.
Picture PaintTerrain(const Terrain& terrain, int size);

}  // namespace Art
