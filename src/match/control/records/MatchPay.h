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
    /// Seconds from the start of the search until the battle begins: search, loading on a slow machine, countdown.
    static constexpr int SecondsToTakeOff = 20;

    /// Key of the scoring rules.
    std::string scoreKey;
    bool won = false, consumedEnergy = false;
    /// When the player started the search. Bonuses that were active then still count if they have ended since.
    Engine::DateTime called;
    // The player's state before the match
    int tier = 1, leagueIndex = 0;
    bool hasDivAduzPass = false;
    /// Bonus for the league of the player's clan, as a share of the base amount.
    double clanBonus = 0;
    double rewardsMultiplier = 1;

    /// Returns the value of `called` for a match that ends now and lasted this many seconds.
    static Engine::DateTime CalledAt(int duration);

    /// Returns the bonuses of the event that was active when the search started or when the battle began.
    BattleRushMetadata Rush(const RemoteConfigCollection& configs) const;
    MatchSoftCurrencyEarnings SoftCurrency(const RemoteConfigCollection& configs) const;
    int64_t Experience(const RemoteConfigCollection& configs, int score) const;
};

}  // namespace Stratolance::Match
