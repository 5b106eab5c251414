#pragma once

#include <cstdint>
#include <string>

#include "data/events/EventsData.h"
#include "match/control/records/MatchRewards.h"

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// What a match brings its player, counted in one place for the server that pays and for the results that tell it.
struct MatchPay {
    /// Seconds from the start of the search until the battle begins: search, loading on a slow machine, countdown.
    static constexpr int SecondsToTakeOff = 20;

    /// Of the rules for scoring.
    std::string scoreKey;
    bool won = false, consumedEnergy = false;
    /// When the player went into battle. What was promised then counts, whatever has run out since.
    Engine::DateTime called;
    // Of the player before the match
    int tier = 1, leagueIndex = 0;
    bool hasDivAduzPass = false;
    /// The share that his clan's league adds.
    double clanBonus = 0;
    double rewardsMultiplier = 1;

    /// For a match that has just ended and lasted so many seconds.
    static Engine::DateTime CalledAt(int duration);

    /// Of the event that was on when he was called, or began while he took off.
    BattleRushMetadata Rush(const RemoteConfigCollection& configs) const;
    MatchSoftCurrencyEarnings SoftCurrency(const RemoteConfigCollection& configs) const;
    int64_t Experience(const RemoteConfigCollection& configs, int score) const;
};

}  // namespace Stratolance::Match
