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

/// A milestone and the player's progress on it.
struct ArmsRaceMilestone {
    int64_t targetScore = 0;
    bool isLocked = false, isClaimed = false;
    std::vector<ArmsRaceReward> rewards;
    /// True if the server has listed the milestone as reached and not claimed.
    bool awaitsClaim = false;

    bool CanBeClaimed() const { return !isLocked && !isClaimed; }
    /// Returns the points that the milestone adds to the score of the whole race.
    int64_t GetOuterEventScoreRewardsAmount() const;
};

/// The player's progress in the whole race or in one of its events.
struct ArmsRaceProgress {
    /// Sorted by ascending score.
    std::vector<ArmsRaceMilestone> milestones;
    int64_t currentScore = 0;

    ArmsRaceProgress() = default;
    ArmsRaceProgress(const std::vector<MilestoneReward>& configs, int64_t score, const MilestoneStatus& status);
    /// Returns the first milestone that the player hasn't claimed, or the last one if all are claimed. Null if there
    /// are no milestones.
    const ArmsRaceMilestone* Target() const;
};

/// An action that earns points, as texts for its row.
struct ArmsRaceAction {
    std::string description, scorePerUnit, unit;
    /// The kinds of the action, such as one for each tier of missile. Empty if there is only one kind.
    std::vector<ArmsRaceAction> subActions;
};

namespace ArmsRaceUtils {

/// Sorts the actions for display. Unknown actions come last.
std::vector<std::string> SortScoreActionsByDisplayOrder(std::vector<std::string> keys);
/// Returns the action that represents this action's group in lists, such as "match_missile_8" for missiles of all
/// tiers. Empty if the action isn't part of a group.
std::string_view GetGroupPrimary(std::string_view key);
/// Returns all actions of the group that the given action represents, best first. Empty if it represents none.
std::span<const std::string_view> GetOrderedGroupMembers(std::string_view primary);

/// Returns the rows for an event's actions. A group is listed only if its representative earns points.
std::vector<ArmsRaceAction> ActionsOf(const InnerEvent& event, const OuterEvent& race);

/// Converts the rewards for display. Leaves out kinds that this version of the game doesn't know.
std::vector<SimpleReward> ToSimpleRewards(const std::vector<ArmsRaceReward>& rewards);

}  // namespace ArmsRaceUtils
}  // namespace Stratolance
