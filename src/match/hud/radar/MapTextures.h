#pragma once

#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"

namespace Stratolance::Match {

/// A battlefield from above.
struct MapTextureData {
    std::string mapId;
    /// Name of the picture.
    std::string mapTexture;
    /// The side of the square that it shows, in metres, and the square's middle: x and z.
    float size = 0;
    Engine::Vector2 offset;

    void Describe(Engine::Fields& fields);
};

/// Those of all maps and game modes, from content/match/MapTextures.json.
class MapTextures {
public:
    static const MapTextures& Current();
    /// Throws std::out_of_range when there is none.
    const MapTextureData& Get(std::string_view mapId) const { return byId.at(mapId); }

    /// Throws std::invalid_argument when two have the same id.
    MapTextures();

private:
    Engine::OrderedMap<std::string, MapTextureData> byId;
};

}  // namespace Stratolance::Match
