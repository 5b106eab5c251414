#pragma once

#include "metagame/cache/MetagameCache.h"
#include "metagame/matchmaking/GameMode.h"

namespace protos {
class Party;
}

namespace Stratolance {

class RemoteConfigCollection;

/// Which match the player looks for.
class MetagameMatchParamsCache final : public MetagameCache<MetagameMatchParamsCache> {
public:
    explicit MetagameMatchParamsCache(const RemoteConfigCollection& configs) : configs(configs) {}

    const Stratolance::GameMode& GameMode() const { return gameMode; }
    /// Of the map for practice.
    const std::string& EnvironmentKey() const { return environmentKey; }

    /// After the login: what he played last. Players in their introduction may have no mode yet.
    void Restore(bool onboardingCompleted);
    void Update(const Stratolance::GameMode& newGameMode, const std::string& newEnvironmentKey);
    /// What the party's leader chose.
    void UpdateCache(const protos::Party& party);

private:
    const RemoteConfigCollection& configs;
    Stratolance::GameMode gameMode;
    std::string environmentKey = "archipelago";
    Engine::Subscription onEnvironmentsLoaded;
};

}  // namespace Stratolance
