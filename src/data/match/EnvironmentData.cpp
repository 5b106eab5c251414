/*
 * Looks up maps by key in two dictionaries: the remote configuration holds the enabled flag and
 * the scene paths, while the local maps hold the spawn points, ship paths and cutscene positions.
 * Repair compares the two and takes unplayable maps out of the remote one. A failed lookup of a
 * scene, template or cutscene logs an error and gives an empty result, whereas IsEnabled throws.
 */
#include "data/match/EnvironmentData.h"

#include "data/MissingEntry.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"

namespace Stratolance {
namespace {

template <class Maps>
auto FindMap(const Maps& maps, std::string_view key, const char* what) {
    auto map = maps.Find(key);
    if (!map) Logger::LogError("Attempt to get environment {0} with invalid key: {1}", what, key);
    return map;
}

}  // namespace

void EnvironmentData::Repair(EnvironmentsConfig& config) const {
    // Iterates over a copy, since erasing from config.maps would invalidate iterators into it.
    for (auto& [key, map] : EnvironmentDictionary(config.maps)) {
        // While no local maps are set, this test is skipped, since it would otherwise remove every
        // map. SetLocalMaps must therefore come before Repair for unknown maps to be found.
        const char* reason = !localMaps.empty() && !localMaps.contains(key) ? "this game doesn't have it"
                             : map.sceneName.empty() && map.sceneNameServer.empty()
                                 ? "it has neither SceneName nor SceneNameServer"
                                 : nullptr;
        if (!reason) continue;
        Logger::LogError("The map {0} is left out: {1}", key, reason);
        config.maps.erase(key);
    }
}

bool EnvironmentData::IsEnabled(std::string_view key) const {
    return EntryOf(*this, RemoteConfig().maps, key).enabled;
}

std::string EnvironmentData::GetRandomEnvironmentKey() const {
    const EnvironmentDictionary& maps = RemoteConfig().maps;
    if (maps.empty()) {
        Logger::LogError("There are no environments");
        return {};
    }
    // Range must leave out its upper bound: with 3 maps, the valid offsets are 0 to 2. An empty
    // dictionary has none, hence the check above.
    return (maps.begin() + Engine::World::Current().Randoms().Range(0, int(maps.size())))->first;
}

std::string EnvironmentData::GetSceneNameByKey(std::string_view key) const {
    auto map = FindMap(RemoteConfig().maps, key, "scene");
    return map ? map->sceneName : "";
}
std::string EnvironmentData::GetSceneNameServerByKey(std::string_view key) const {
    auto map = FindMap(RemoteConfig().maps, key, "scene server");
    return map ? map->sceneNameServer : "";
}
std::string EnvironmentData::GetSceneSpawnPointByKey(std::string_view key) const {
    auto map = FindMap(localMaps, key, "scene spawn points");
    return map ? map->spawnPointSystem : "";
}
std::string EnvironmentData::GetSceneShipPathsByKey(std::string_view key) const {
    auto map = FindMap(localMaps, key, "scene ship paths");
    return map ? map->shipPathsSystem : "";
}
const CutscenesData* EnvironmentData::GetCutscenesDataByKey(std::string_view key) const {
    auto map = FindMap(localMaps, key, "cutscenes data");
    // The pointer leads into localMaps, so it must not be kept across a call of SetLocalMaps.
    return map ? &map->cutscenesData : nullptr;
}

Engine::Vector3 CutscenesData::Position(const CutsceneDictionary& cutscenes, std::string_view gamemodeKey, Team team) {
    const Cutscene* cutscene = cutscenes.Find(gamemodeKey);
    // The size check covers teams without a position: with 3 positions, indices 0 to 2 are valid
    // and team 3 falls through to the error.
    if (cutscene && size_t(team) < cutscene->positionByTeam.size()) return cutscene->positionByTeam[size_t(team)];
    Logger::LogError("Attempt to get cutscene intro position: {0}, {1}", gamemodeKey, Engine::EnumName(team));
    return {};
}

Engine::Vector3 CutscenesData::GetIntroPosition(std::string_view gamemodeKey, Team team) const {
    return Position(introCutscenes, gamemodeKey, team);
}
Engine::Vector3 CutscenesData::GetVictoryPosition(std::string_view gamemodeKey, Team team) const {
    return Position(victoryCutscenes, gamemodeKey, team);
}

void Environment::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("SceneName", sceneName)("SceneNameServer", sceneNameServer);
}
void EnvironmentsConfig::Describe(Engine::Fields& fields) {
    fields("Maps", maps);
}
void LocalEnvironment::Describe(Engine::Fields& fields) {
    fields("SpawnPointSystem", spawnPointSystem)("ShipPathsSystem", shipPathsSystem);
    fields("CutscenesData", cutscenesData);
}

}  // namespace Stratolance
