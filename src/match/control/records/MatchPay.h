#pragma once

#include <cstdint>
#include <string>

#include "data/events/EventsData.h"
#include "match/control/records/MatchRewards.h"

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// Calculates what a player earns in a match. Used by the server that pays and by the results screen, so that both
/// agree.
struct MatchPay {
    /// Assumed number of seconds between the start of the search for a match and the start of the battle.
    static constexpr int SecondsToTakeOff = 20;

    /// Key of the game mode's rewards in ScoreData.
    std::string scoreKey;
    bool won = false, consumedEnergy = false;
    // The player's state before the match
    int tier = 1, leagueIndex = 0;
    bool hasDivAduzPass = false;
    /// Bonus for the league of the player's clan, as a fraction of the base amount.
    double clanBonus = 0;
    double rewardsMultiplier = 1;

    /// Returns when the player started searching for a match that ends now and lasted this many seconds.
    static Engine::DateTime CalledAt(int duration);

    /// Returns the bonuses of the Battle Rush event, if it is active now.
    static BattleRushMetadata Rush(const RemoteConfigCollection& configs);
    MatchSoftCurrencyEarnings SoftCurrency(const RemoteConfigCollection& configs) const;
    int64_t Experience(const RemoteConfigCollection& configs, int score) const;
};

}  // namespace Stratolance::Match
