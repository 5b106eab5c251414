/*
 * Prepares arms race data for display. Milestone configs, a score and the server's claim status
 * are merged into a sorted progress list, from which the current target is picked. Score actions
 * are ordered, and the tiers of missiles and loot boxes are folded into one row each with the
 * tiers below it. Rewards are mapped to the simple form that the reward popup takes.
 */
#include "screens/armsrace/ArmsRaceUtils.h"

#include <algorithm>
#include <array>

#include "data/events/ArmsRaceData.h"

namespace Stratolance {

int64_t ArmsRaceMilestone::GetOuterEventScoreRewardsAmount() const {
    int64_t amount = 0;
    for (const ArmsRaceReward& reward : rewards) amount += reward.IsOuterEventScore() ? reward.amount : 0;
    return amount;
}

// Locking depends on the score alone, claiming on the server's status alone. With milestones at
// 200, 500 and 800, a score of 500 and a status that lists only 200 as claimed, 200 is claimed,
// 500 is unlocked but doesn't await a claim, as the server hasn't listed it, and 800 is locked.
ArmsRaceProgress::ArmsRaceProgress(const std::vector<MilestoneReward>& configs, int64_t score,
                                   const MilestoneStatus& status)
    : currentScore(score) {
    for (const MilestoneReward& config : configs) {
        const auto known = status.find(config.score);
        const bool isListed = known != status.end();
        milestones.push_back({config.score, score < config.score, isListed && known->second, config.rewards,
                              isListed && !known->second});
    }
    // Target relies on this order. Milestones with equal scores keep the order of the configs.
    std::ranges::stable_sort(milestones, {}, &ArmsRaceMilestone::targetScore);
}

const ArmsRaceMilestone* ArmsRaceProgress::Target() const {
    if (milestones.empty()) return nullptr;
    // An unclaimed milestone may still be locked, so the target is either a reward to collect or
    // the next score to reach.
    const auto next = std::ranges::find(milestones, false, &ArmsRaceMilestone::isClaimed);
    return next == milestones.end() ? &milestones.back() : &*next;
}

namespace ArmsRaceUtils {
namespace {

// The order matters in both groups: the first entry represents the group, and the rest follow in
// the order in which the popup lists them.
constexpr std::array<std::string_view, 8> MatchMissileGroupMembers{
    "match_missile_8", "match_missile_7", "match_missile_6", "match_missile_5",
    "match_missile_4", "match_missile_3", "match_missile_2", "match_missile_1"};
constexpr std::array<std::string_view, 5> OpenLootBoxGroupMembers{"open_loot_box_diamond", "open_loot_box_platinum",
                                                                  "open_loot_box_gold", "open_loot_box_silver",
                                                                  "open_loot_box_bronze"};

// An action without a divider is described with a divider of 1.
ArmsRaceAction ActionOf(const std::string& key, const InnerEvent& event, const OuterEvent& race) {
    const double* divider = race.actionScoreDivider.Find(key);
    return {event.GetScoreActionNewDescription(key),
            event.GetScorePerActionUnit(key),
            event.GetScoreActionUnit(key, divider ? *divider : 1),
            {}};
}

}  // namespace

std::vector<std::string> SortScoreActionsByDisplayOrder(std::vector<std::string> keys) {
    std::ranges::sort(keys, {}, [](const std::string& key) {
        // Known actions compare by their position in the display order. Unknown ones all get the
        // end position, so the key decides and they follow alphabetically.
        return std::pair(std::ranges::find(ScoreActionDisplayOrder, key), key);
    });
    return keys;
}

// The representative returns itself. The view points into a constant array, so it stays valid.
std::string_view GetGroupPrimary(std::string_view key) {
    for (std::span<const std::string_view> group : {std::span<const std::string_view>(MatchMissileGroupMembers),
                                                    std::span<const std::string_view>(OpenLootBoxGroupMembers)}) {
        if (std::ranges::find(group, key) != group.end()) return group.front();
    }
    return {};
}

// Only the representative finds its group: "match_missile_8" gives eight members,
// "match_missile_3" gives none.
std::span<const std::string_view> GetOrderedGroupMembers(std::string_view primary) {
    if (primary == MatchMissileGroupMembers.front()) return MatchMissileGroupMembers;
    if (primary == OpenLootBoxGroupMembers.front()) return OpenLootBoxGroupMembers;
    return {};
}

std::vector<ArmsRaceAction> ActionsOf(const InnerEvent& event, const OuterEvent& race) {
    std::vector<std::string> keys;
    for (auto& [key, points] : event.scoreActions) keys.push_back(key);
    std::vector<ArmsRaceAction> actions;
    for (const std::string& key : SortScoreActionsByDisplayOrder(std::move(keys))) {
        const std::string_view primary = GetGroupPrimary(key);
        // Other members of a group get no row of their own. They appear under their
        // representative.
        if (!primary.empty() && primary != key) continue;
        ArmsRaceAction& action = actions.emplace_back(ActionOf(key, event, race));
        // The representative is its own first sub-action. If the event scores tiers 8, 5 and 3,
        // the row for "match_missile_8" holds these three. For an action outside the groups the
        // span is empty and subActions stays empty.
        for (std::string_view member : GetOrderedGroupMembers(key)) {
            if (event.scoreActions.Find(member)) {
                action.subActions.push_back(ActionOf(std::string(member), event, race));
            }
        }
    }
    return actions;
}

// Hard and soft currency get a fixed category in place of the reward's id, while generic currency
// is told apart by its id. Points for the whole race are shown as a consumable. The result can be
// shorter than the input.
std::vector<SimpleReward> ToSimpleRewards(const std::vector<ArmsRaceReward>& rewards) {
    std::vector<SimpleReward> list;
    for (const ArmsRaceReward& reward : rewards) {
        if (reward.type == ArmsRaceReward::hardCurrencyType) {
            list.push_back({RewardType::CURRENCY, SimpleReward::HardCurrencyCategory, reward.amount});
        } else if (reward.type == ArmsRaceReward::softCurrencyType) {
            list.push_back({RewardType::CURRENCY, SimpleReward::SoftCurrencyCategory, reward.amount});
        } else if (reward.type == ArmsRaceReward::genericCurrencyType) {
            list.push_back({RewardType::CURRENCY, reward.id, reward.amount});
        } else if (reward.type == ArmsRaceReward::consumableType || reward.IsOuterEventScore()) {
            list.push_back({RewardType::CONSUMABLE, reward.id, reward.amount});
        } else if (reward.type == ArmsRaceReward::paintJobType) {
            list.push_back({RewardType::PAINTJOB, reward.id, reward.amount});
        } else if (reward.type == ArmsRaceReward::lootboxType) {
            list.push_back({RewardType::LOOTBOX, reward.id, reward.amount});
        }
    }
    return list;
}

}  // namespace ArmsRaceUtils
}  // namespace Stratolance
