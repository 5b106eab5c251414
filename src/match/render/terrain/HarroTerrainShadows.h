#pragma once

#include "match/render/terrain/TerrainDrawer.h"

namespace Stratolance::Match {

/// Adds the shadows of a surface to the ShadowProbe's map. Needed because surfaces without a mesh renderer aren't
/// included automatically.
struct HarroTerrainShadows {
    static void SetupTerrainShadowProbe(ITerrainDrawer& drawer);
    static void DisableTerrainShadowProbe(ITerrainDrawer& drawer);
};

}  // namespace Stratolance::Match
