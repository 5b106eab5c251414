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

/// What a jet's systems know of its aircraft. Stays as it is for the whole match.
struct GameplayJetData {
    /// Of the text with the aircraft's name.
    std::string aircraftNameKey;
    int aircraftTier = 0;
    const IAircraftVisual* aircraftVisual = nullptr;
    /// With all upgrades and bonuses.
    AircraftAttributes totalAttributes;
    bool isNewEconomy = false;
    ShardRarity rarity = ShardRarity::Rare;

    /// The number that tells players how strong it is, as in the workshop.
    std::string GetFormattedPower() const;
    std::string GetLocalizedAircraftTierOrRarity() const;
};

/// Makes the data of a match's jets, in the game and on the match server alike.
class GameplayJetDataFactory {
public:
    GameplayJetDataFactory(const IAircraftVisualCollection& visuals, RemoteConfigCollection& configs)
        : visuals(visuals), configs(configs) {}

    /// Throws std::invalid_argument for an unknown aircraft.
    GameplayJetData CreateGameplayJetData(const protos::MatchPlayer& player, bool newEconomy) const;

private:
    const IAircraftVisualCollection& visuals;
    RemoteConfigCollection& configs;
};

}  // namespace Stratolance::Match
