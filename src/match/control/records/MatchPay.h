#pragma once

#include <cstdint>
#include <string>

#include "match/control/records/MatchRewards.h"

namespace Stratolance {
class RemoteConfigCollection;
}

namespace Stratolance::Match {

/// What a match brings its player, counted in one place for the server that pays and for the results that tell it.
struct MatchPay {
    /// Of the rules for scoring.
    std::string scoreKey;
    bool won = false, consumedEnergy = false;
    // Of the player before the match
    int tier = 1, leagueIndex = 0;
    bool hasDivAduzPass = false;
    /// The share that his clan's league adds.
    double clanBonus = 0;
    double rewardsMultiplier = 1;

    MatchSoftCurrencyEarnings SoftCurrency(const RemoteConfigCollection& configs) const;
    int64_t Experience(const RemoteConfigCollection& configs, int score) const;
};

}  // namespace Stratolance::Match
