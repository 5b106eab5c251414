#pragma once

#include <map>

#include "match/map/MapGround.h"

namespace Stratolance::Match {

/// Making a map takes long: the tests that follow in this process find it made.
inline void KeepMap(const std::string& map) {
    static std::map<std::string, std::shared_ptr<const MapShape>> kept;
    kept[map] = MapShape::Of(map);
}

}  // namespace Stratolance::Match
