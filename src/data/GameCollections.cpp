/*
 * Reads each collection from its own JSON file and then initializes five of them. The order
 * matters, because the consumables also take in entries from decals and paint jobs, and the
 * environments go to the configuration instead of a member.
 */
#include "data/GameCollections.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/EnvironmentData.h"
#include "engine/world/EntityLoader.h"

namespace Stratolance {
namespace {

template <class Collection>
void ReadCollection(const char* name, Collection& collection) {
    // Strict reading makes fields of the forms KnownName and KnownKeys throw on names that the
    // code doesn't know.
    std::string path = std::string("collections/") + name;
    Engine::JsonReader({.strict = true}).ReadAt(path, Engine::ContentJson(path), collection);
}

}  // namespace

GameCollections::GameCollections(RemoteConfigCollection& configs) {
    ReadCollection("consumables", consumables);
    ReadCollection("lootboxes", lootboxes);
    ReadCollection("leagues", leagues);
    ReadCollection("clanbadges", clanBadges);
    ReadCollection("flags", flags);
    ReadCollection("decals", decals);
    ReadCollection("paintjobs", paintJobs);
    ReadCollection("tips", tips);
    // Decals and paint jobs are also consumables.
    for (auto& decal : decals.All()) consumables.AddToConsumableDisplayInfoList(decal);
    for (auto& paintJob : paintJobs.AllPaintJobs()) consumables.AddToConsumableDisplayInfoList(paintJob);

    LocalEnvironmentDictionary maps;
    ReadCollection("environments", maps);
    configs.EnvironmentData().SetLocalMaps(std::move(maps));

    // Must stay below the loops, so that the consumables already include decals and paint jobs
    // here.
    consumables.Initialize(configs);
    flags.Initialize();
    decals.Initialize();
    paintJobs.Initialize();
    tips.Initialize();
}

}  // namespace Stratolance
