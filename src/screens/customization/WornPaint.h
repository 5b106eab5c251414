#pragma once

#include "screens/hangar/scene/HangarJet.h"

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;

/// What the player lets one of his aircraft wear.
AircraftPaint WornPaint(const MetagameCacheCollection& caches, const GameCollections& collections,
                        const std::string& aircraftId);

}  // namespace Stratolance
