#pragma once

#include "match/render/terrain/TerrainDrawer.h"

namespace Stratolance::Match {

/// Lets surfaces throw shadows into the ShadowProbe's picture, which objects of the scene do by themselves.
struct HarroTerrainShadows {
    static void SetupTerrainShadowProbe(ITerrainDrawer& drawer);
    static void DisableTerrainShadowProbe(ITerrainDrawer& drawer);
};

}  // namespace Stratolance::Match
