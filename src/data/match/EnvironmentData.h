#pragma once

#include <string>
#include <string_view>

#include "data/RemoteConfigurableData.h"
#include "data/match/CutscenesData.h"

namespace Stratolance {

/// A map as servers know it.
struct Environment {
    bool enabled = false;
    /// Paths of scenes: the one that players see and the match server's.
    std::string sceneName, sceneNameServer;

    void Describe(Engine::Fields& fields);
};

/// By key, such as "archipelago".
using EnvironmentDictionary = Engine::OrderedMap<std::string, Environment>;

struct EnvironmentsConfig {
    EnvironmentDictionary maps;
    void Describe(Engine::Fields& fields);
};

/// What comes with the game for a map.
struct LocalEnvironment {
    /// Paths of templates.
    std::string spawnPointSystem, shipPathsSystem;
    Stratolance::CutscenesData cutscenesData;

    void Describe(Engine::Fields& fields);
};

using LocalEnvironmentDictionary = Engine::OrderedMap<std::string, LocalEnvironment>;

/// The maps on which matches take place.
class EnvironmentData : public RemoteConfigurableData<EnvironmentsConfig> {
public:
    const LocalEnvironmentDictionary& LocalMaps() const { return localMaps; }
    void SetLocalMaps(LocalEnvironmentDictionary maps) { localMaps = std::move(maps); }

    /// Throws MissingEntry for an unknown key.
    bool IsEnabled(std::string_view key) const;
    /// Also of a disabled map; empty, with a log line, when there is none.
    std::string GetRandomEnvironmentKey() const;

    // Empty or null, with a log line, for an unknown key

    std::string GetSceneNameByKey(std::string_view key) const;
    std::string GetSceneNameServerByKey(std::string_view key) const;
    std::string GetSceneSpawnPointByKey(std::string_view key) const;
    std::string GetSceneShipPathsByKey(std::string_view key) const;
    const CutscenesData* GetCutscenesDataByKey(std::string_view key) const;

private:
    /// Leaves out maps on which nobody could fly, such as those of a newer server.
    void Repair(EnvironmentsConfig& config) const override;

    LocalEnvironmentDictionary localMaps;
};

}  // namespace Stratolance
