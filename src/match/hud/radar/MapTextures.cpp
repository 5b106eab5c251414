/*
 * Loads the map pictures' descriptions from JSON in the constructor and indexes them by map id for
 * lookup.
 */
#include "match/hud/radar/MapTextures.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

static const Engine::WorldLocal<MapTextures> currentMapTextures;

void MapTextureData::Describe(Engine::Fields& fields) {
    fields("MapId", mapId)("MapTexture", mapTexture)("Size", size)("Offset", offset);
}

const MapTextures& MapTextures::Current() {
    return *currentMapTextures;
}

MapTextures::MapTextures() {
    std::vector<MapTextureData> all;
    Engine::ReadJson(Engine::ContentJson("match/MapTextures").at("MapTextures"), all);
    for (MapTextureData& one : all) {
        // Checked before the assignment below, which would silently replace the earlier map.
        if (byId.Find(one.mapId)) throw std::invalid_argument("two maps have the id " + one.mapId);
        // The key is read before the assignment moves the strings out of one.
        byId[one.mapId] = std::move(one);
    }
}

}  // namespace Stratolance::Match
