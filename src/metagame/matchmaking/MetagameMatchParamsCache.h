#pragma once

#include "metagame/cache/MetagameCache.h"
#include "metagame/matchmaking/GameMode.h"

namespace protos {
class Party;
}

namespace Stratolance {

class RemoteConfigCollection;

/// The game mode and the map that the player has chosen for the next match.
class MetagameMatchParamsCache final : public MetagameCache<MetagameMatchParamsCache> {
public:
    explicit MetagameMatchParamsCache(const RemoteConfigCollection& configs) : configs(configs) {}

    const Stratolance::GameMode& GameMode() const { return gameMode; }
    /// Key of the map for practice matches.
    const std::string& EnvironmentKey() const { return environmentKey; }

    /// Restores the last played mode after the login, unless the player is in a party that has chosen one. The mode may
    /// be invalid until the player has completed the onboarding.
    void Restore(bool onboardingCompleted);
    void Update(const Stratolance::GameMode& newGameMode, const std::string& newEnvironmentKey);
    /// Takes over the mode that the party's leader has chosen.
    void UpdateCache(const protos::Party& party);

private:
    const RemoteConfigCollection& configs;
    Stratolance::GameMode gameMode;
    std::string environmentKey = "archipelago";
    Engine::Subscription onEnvironmentsLoaded;
};

}  // namespace Stratolance
