#include "data/GameCollections.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/EnvironmentData.h"
#include "engine/world/EntityLoader.h"

namespace Stratolance {
namespace {

template <class Collection>
void Read(const char* name, Collection& collection) {
    std::string path = std::string("collections/") + name;
    Engine::JsonReader({.strict = true}).ReadAt(path, Engine::ContentJson(path), collection);
}

}  // namespace

GameCollections::GameCollections(RemoteConfigCollection& configs) {
    Read("consumables", consumables);
    Read("lootboxes", lootboxes);
    Read("leagues", leagues);
    Read("clanbadges", clanBadges);
    Read("flags", flags);
    Read("decals", decals);
    Read("paintjobs", paintJobs);
    Read("tips", tips);
    // Decals and paint jobs are items, too.
    for (auto& decal : decals.All()) consumables.AddToConsumableDisplayInfoList(decal);
    for (auto& paintJob : paintJobs.AllPaintJobs()) consumables.AddToConsumableDisplayInfoList(paintJob);

    LocalEnvironmentDictionary maps;
    Read("environments", maps);
    configs.EnvironmentData().SetLocalMaps(std::move(maps));

    consumables.Initialize(configs);
    flags.Initialize();
    decals.Initialize();
    paintJobs.Initialize();
    tips.Initialize();
}

}  // namespace Stratolance
