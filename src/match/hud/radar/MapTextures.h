#pragma once

#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"

namespace Stratolance::Match {

/// Describes a map's picture, which shows a square area from above.
struct MapTextureData {
    std::string mapId;
    /// Name of the sprite that shows the map.
    std::string mapTexture;
    /// Side of the square in metres, and its centre (x and z).
    float size = 0;
    Engine::Vector2 offset;

    void Describe(Engine::Fields& fields);
};

/// The pictures of all maps and game modes, from content/match/MapTextures.json.
class MapTextures {
public:
    static const MapTextures& Current();
    /// Throws std::out_of_range if there is no such map.
    const MapTextureData& Get(std::string_view mapId) const { return byId.at(mapId); }

    /// Throws std::invalid_argument if two maps have the same id.
    MapTextures();

private:
    Engine::OrderedMap<std::string, MapTextureData> byId;
};

}  // namespace Stratolance::Match
