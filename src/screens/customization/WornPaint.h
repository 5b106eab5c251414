#pragma once

#include "screens/hangar/scene/HangarJet.h"

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;

/// Returns the decals and the paint job that the player's aircraft wears.
AircraftPaint WornPaint(const MetagameCacheCollection& caches, const GameCollections& collections,
                        const std::string& aircraftId);

}  // namespace Stratolance
