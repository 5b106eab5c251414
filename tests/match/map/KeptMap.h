#pragma once

#include <map>

#include "match/map/MapGround.h"

namespace Stratolance::Match {

/// Keeps the map's shape for later tests in this process, because creating it takes long.
inline void KeepMap(const std::string& map) {
    static std::map<std::string, std::shared_ptr<const MapShape>> kept;
    kept[map] = MapShape::Of(map);
}

}  // namespace Stratolance::Match
