#pragma once

#include "art/Terrain.h"
#include "engine/base/Picture.h"

namespace Art {
using namespace Engine;

/// Paints the ground's colours as seen from above, in size × size pixels. Alpha is the strength with which the ground
/// glows.
Picture PaintTerrain(const Terrain& terrain, int size);

}  // namespace Art
