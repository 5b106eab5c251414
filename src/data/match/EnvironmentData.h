#pragma once

#include <string>
#include <string_view>

#include "data/RemoteConfigurableData.h"
#include "data/match/CutscenesData.h"

namespace Stratolance {

/// A map as it is configured by servers.
struct Environment {
    bool enabled = false;
    /// Paths of the map's scenes, for players and for match servers.
    std::string sceneName, sceneNameServer;

    void Describe(Engine::Fields& fields);
};

/// Maps by key, such as "archipelago".
using EnvironmentDictionary = Engine::OrderedMap<std::string, Environment>;

struct EnvironmentsConfig {
    EnvironmentDictionary maps;
    void Describe(Engine::Fields& fields);
};

/// Map data that comes with the game instead of from a server.
struct LocalEnvironment {
    /// Paths of the templates.
    std::string spawnPointSystem, shipPathsSystem;
    Stratolance::CutscenesData cutscenesData;

    void Describe(Engine::Fields& fields);
};

using LocalEnvironmentDictionary = Engine::OrderedMap<std::string, LocalEnvironment>;

/// Configuration of the maps on which matches take place.
class EnvironmentData : public RemoteConfigurableData<EnvironmentsConfig> {
public:
    const LocalEnvironmentDictionary& LocalMaps() const { return localMaps; }
    void SetLocalMaps(LocalEnvironmentDictionary maps) { localMaps = std::move(maps); }

    /// Throws MissingEntry if the key is unknown.
    bool IsEnabled(std::string_view key) const;
    /// May return a disabled map. Logs an error and returns an empty key if there are no maps.
    std::string GetRandomEnvironmentKey() const;

    // The following functions log an error and return an empty text or null if the key is unknown.

    std::string GetSceneNameByKey(std::string_view key) const;
    std::string GetSceneNameServerByKey(std::string_view key) const;
    std::string GetSceneSpawnPointByKey(std::string_view key) const;
    std::string GetSceneShipPathsByKey(std::string_view key) const;
    const CutscenesData* GetCutscenesDataByKey(std::string_view key) const;

private:
    /// Removes maps that can't be played, such as those that only exist in a newer version of the game.
    void Repair(EnvironmentsConfig& config) const override;

    LocalEnvironmentDictionary localMaps;
};

}  // namespace Stratolance
