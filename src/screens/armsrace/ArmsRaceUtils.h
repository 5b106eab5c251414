#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/economy/SimpleReward.h"
#include "metagame/armsrace/ArmsRaceEvents.h"

namespace Stratolance {

struct ArmsRaceReward;
struct InnerEvent;
struct MilestoneReward;
struct OuterEvent;

/// A milestone as the player finds it.
struct ArmsRaceMilestone {
    int64_t targetScore = 0;
    bool isLocked = false, isClaimed = false;
    std::vector<ArmsRaceReward> rewards;

    bool CanBeClaimed() const { return !isLocked && !isClaimed; }
    /// What it adds to the score of the whole race.
    int64_t GetOuterEventScoreRewardsAmount() const;
};

/// How far the player is in the whole race or in one of its events.
struct ArmsRaceProgress {
    /// Lowest first.
    std::vector<ArmsRaceMilestone> milestones;
    int64_t currentScore = 0;

    ArmsRaceProgress() = default;
    ArmsRaceProgress(const std::vector<MilestoneReward>& configs, int64_t score, const MilestoneStatus& status);
    /// The next to claim, or the last once all are; null when there is none.
    const ArmsRaceMilestone* Target() const;
};

/// A line of what earns points.
struct ArmsRaceAction {
    std::string description, scorePerUnit, unit;
    /// One line for each kind, when the line stands for several.
    std::vector<ArmsRaceAction> subActions;
};

namespace ArmsRaceUtils {

/// As they are listed; unknown ones stand at the end.
std::vector<std::string> SortScoreActionsByDisplayOrder(std::vector<std::string> keys);
/// The action that stands for all of its kind, such as "match_missile_8" for every tier; empty for one of its own.
std::string_view GetGroupPrimary(std::string_view key);
/// Best first; empty for one that stands for itself.
std::span<const std::string_view> GetOrderedGroupMembers(std::string_view primary);

/// The lines for an event. Kinds are listed only where their primary scores.
std::vector<ArmsRaceAction> ActionsOf(const InnerEvent& event, const OuterEvent& race);

/// As cards show them; kinds that this version doesn't know are left out.
std::vector<SimpleReward> ToSimpleRewards(const std::vector<ArmsRaceReward>& rewards);

}  // namespace ArmsRaceUtils
}  // namespace Stratolance
