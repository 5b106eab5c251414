#pragma once

#include <string>

#include "data/aircraft/AircraftAttributes.h"
#include "data/economy/CurrenciesData.h"

namespace protos {
class MatchPlayer;
}
namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

class IAircraftVisual;
class IAircraftVisualCollection;

/// What a jet's systems need to know about its aircraft. Doesn't change during a match.
struct GameplayJetData {
    /// Localization key of the aircraft's name.
    std::string aircraftNameKey;
    int aircraftTier = 0;
    const IAircraftVisual* aircraftVisual = nullptr;
    /// The aircraft's attributes, including all upgrades and bonuses.
    AircraftAttributes totalAttributes;
    bool isNewEconomy = false;
    ShardRarity rarity = ShardRarity::Rare;

    /// Returns the aircraft's power in the new economy, otherwise its fire power.
    std::string GetFormattedPower() const;
    std::string GetLocalizedAircraftTierOrRarity() const;
};

/// Creates the data of a match's jets, in the game and on the match server.
class GameplayJetDataFactory {
public:
    GameplayJetDataFactory(const IAircraftVisualCollection& visuals, RemoteConfigCollection& configs)
        : visuals(visuals), configs(configs) {}

    /// Throws std::invalid_argument if the aircraft is unknown.
    GameplayJetData CreateGameplayJetData(const protos::MatchPlayer& player, bool newEconomy) const;

private:
    const IAircraftVisualCollection& visuals;
    RemoteConfigCollection& configs;
};

}  // namespace Stratolance::Match
