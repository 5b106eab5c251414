#pragma once

#include <vector>

#include "data/economy/SimpleReward.h"
#include "data/events/StratoCupData.h"

namespace Stratolance {

struct ScreenServices;

/// A range of final positions, with everything that players in it receive. This includes the rewards of wider ranges.
struct AccumulatedRewardRange : Cup::RewardRange {
    /// True only for the best range that the player has achieved.
    bool isAchieved = false;
};

/// Returns the ranges of positions ("top 10"), then the ranges of percentages ("top 10%"). Each range includes the
/// rewards that all players get.
std::vector<AccumulatedRewardRange> AccumulateAllRewardsRanges(const std::vector<Cup::RewardRange>& ranges,
                                                               const std::vector<bool>& achieved);

/// Converts the rewards for display. Logs and leaves out those that this version of the game doesn't know.
std::vector<SimpleReward> ToSimpleRewards(const Cup::Rewards& rewards, const ScreenServices& services);

}  // namespace Stratolance
