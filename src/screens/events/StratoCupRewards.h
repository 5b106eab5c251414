#pragma once

#include <vector>

#include "data/economy/SimpleReward.h"
#include "data/events/StratoCupData.h"

namespace Stratolance {

struct ScreenServices;

/// A range of places with all that players get who finish in it, so also what wider ranges give.
struct AccumulatedRewardRange : Cup::RewardRange {
    /// By the player, and none that is harder to reach.
    bool isAchieved = false;
};

/// The top places from the first on, then the shares of all players; what everybody gets is part of each.
std::vector<AccumulatedRewardRange> AccumulateAllRewardsRanges(const std::vector<Cup::RewardRange>& ranges,
                                                               const std::vector<bool>& achieved);

/// As cards show them, without those that nobody knows.
std::vector<SimpleReward> ToSimpleRewards(const Cup::Rewards& rewards, const ScreenServices& services);

}  // namespace Stratolance
