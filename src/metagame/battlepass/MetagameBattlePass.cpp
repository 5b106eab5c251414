/*
 * Turns the server's battle pass messages into a local model and works out from it what is
 * completed, claimable or expired. Building a pass sorts its milestones by index, and later walks
 * over the list rely on that order. Between fetches, the Sync functions write new scores and
 * experience into the same fields, so progress and claim counts stay current without a new
 * message.
 */
#include "metagame/battlepass/MetagameBattlePass.h"

#include <algorithm>

#include "data/Services.h"
#include "data/cosmetics/PaintJobData.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/economy/battle_pass.pb.h"

namespace Stratolance {

MetagameBattlePassAchievement::MetagameBattlePassAchievement(const protos::Achievement& message)
    : lane(message.lane().index()),
      laneName(message.lane().name()),
      reward(Reward::BuildReward(message.rewards())),
      claimed(message.claimed()) {
    for (auto& box : message.lootboxes()) lootboxes.push_back({box.quality(), box.amount()});
}

// Doesn't check that the milestone is completed, so callers must do that first, as
// GetClaimableMilestones does. A lane other than Free and Premium is never claimable.
bool MetagameBattlePassAchievement::IsClaimable(bool paidForPremium, bool includePaintJob) const {
    const bool open = lane == BattlePassLanes::Free || (lane == BattlePassLanes::Premium && paidForPremium);
    return open && !claimed && (includePaintJob || reward.paintJobs.empty());
}

MetagameMilestone::MetagameMilestone(const protos::Milestone& message)
    : index(message.index()),
      points(message.points()),
      completed(message.completed()),
      claimed(message.claimed()),
      theme(message.theme()) {
    for (auto& achievement : message.achievements()) achievements.emplace_back(achievement);
}

const MetagameBattlePassAchievement* MetagameMilestone::GetAchievementForLane(int lane) const {
    auto found = std::ranges::find(achievements, lane, &MetagameBattlePassAchievement::lane);
    return found == achievements.end() ? nullptr : &*found;
}
const PaintJobConfig* MetagameMilestone::TryGetPaintJob(int lane, const PaintJobData& paintJobs) const {
    const MetagameBattlePassAchievement* achievement = GetAchievementForLane(lane);
    if (!achievement || achievement->reward.paintJobs.empty()) return nullptr;
    return paintJobs.GetById(achievement->reward.paintJobs.front().paintJob->id);
}
void MetagameMilestone::SetClaimed(int lane) {
    for (auto& achievement : achievements) {
        if (achievement.lane == lane) achievement.claimed = true;
    }
}

BattlePassMission::BattlePassMission(const protos::BattlePassMission& message)
    : missionType(message.type()),
      slot(message.slot()),
      score(message.score()),
      targetScore(message.target()),
      xpReward(message.xp_reward()),
      requiredAircraft(message.required_aircraft()) {}

MetagameBattlePass::MetagameBattlePass(const protos::BattlePass& message)
    : id(message.id()),
      type(message.type()),
      localizedShortName(Services::GetLocalizedString(message.localization_key())),
      localizedLongName(Services::GetLocalizedString("battlePassAdjective", {localizedShortName})),
      paidForPremium(message.paid_for_premium()),
      premiumProductId(message.premium_product_id()),
      theme(message.theme()),
      startDate(Engine::DateTime::FromUnixSeconds(message.start_date())),
      endDate(Engine::DateTime::FromUnixSeconds(message.end_date())),
      level(message.level()),
      currentExperience(message.current_experience()),
      nextExperience(message.next_experience()),
      missionRefreshTime(AppDateTime::UtcNow().Date().AddDays(1)) {
    for (auto& milestone : message.milestones()) milestones.emplace_back(milestone);
    // The loops that stop at the first milestone out of reach need this order, and so do claims,
    // which use the index as a position in the list.
    std::ranges::stable_sort(milestones, {}, &MetagameMilestone::index);
    // Finds the points of the last milestone reached. With milestones at 100, 250 and 450 points
    // and 300 experience, the loop passes 100 and 250, stops at 450 and leaves 250. Below 100
    // experience, the value stays 0.
    for (auto& milestone : milestones) {
        if (milestone.points > currentExperience) break;
        previousExperience = milestone.points;
    }
    for (auto& mission : message.missions()) missions.emplace_back(mission);
    std::ranges::stable_sort(missions, {}, &BattlePassMission::slot);
}

bool MetagameBattlePass::IsExpired() const {
    // The refresh time is the first UTC midnight after the pass was built. A pass fetched at 15:00
    // expires at 18:00 if it ends then, but at midnight if it ends days later.
    return AppDateTime::UtcNow() > std::min(missionRefreshTime, endDate);
}

float MetagameBattlePass::ProgressToNextLevel() const {
    const int64_t needed = nextExperience - previousExperience;
    // SyncExperience sets both bounds to the same points when the last milestone is completed,
    // which would make the division below 0 by 0 or worse.
    if (needed == 0) return 1;
    return float(std::clamp(double(currentExperience - previousExperience) / double(needed), 0.0, 1.0));
}

// Skips premium rewards while that lane is unpaid. If three milestones are completed and nothing
// else is left to claim, position ends at 3 and the result is 2. Without a completed milestone,
// the result is 0.
int MetagameBattlePass::GetFirstUnclaimedMilestoneIndex() const {
    int position = 0;
    for (auto& milestone : milestones) {
        if (!milestone.completed) break;
        for (auto& achievement : milestone.achievements) {
            const bool locked = achievement.lane == BattlePassLanes::Premium && !paidForPremium;
            if (!achievement.claimed && !locked) return position;
        }
        ++position;
    }
    return std::max(position - 1, 0);
}

BattlePassMilestonesByLane MetagameBattlePass::GetClaimableMilestones(bool includePaintJob) const {
    BattlePassMilestonesByLane claimable;
    for (auto& milestone : milestones) {
        if (!milestone.completed) continue;
        for (auto& achievement : milestone.achievements) {
            if (!achievement.IsClaimable(paidForPremium, includePaintJob)) continue;
            claimable[achievement.lane].push_back(milestone.index);
        }
    }
    return claimable;
}
int MetagameBattlePass::GetAvailableClaimsCount(bool includePaintJob) const {
    int count = 0;
    for (auto& [lane, indices] : GetClaimableMilestones(includePaintJob)) count += int(indices.size());
    return count;
}

void MetagameBattlePass::SyncMissions(const Engine::OrderedMap<int, int>& scoresBySlot) {
    for (auto& mission : missions) {
        // The score is a new total, not an addition. Missions whose slot isn't in the map keep
        // their old score.
        if (auto score = scoresBySlot.Find(mission.slot)) mission.score = *score;
    }
}

bool MetagameBattlePass::SyncExperience(int64_t xpDelta) {
    currentExperience += xpDelta;
    bool changed = false;
    // One call can complete several milestones. With milestones at 100, 250 and 450 points, 90
    // experience and a delta of 200 make 290, which completes the first two: level becomes 2,
    // previousExperience 250 and nextExperience 450.
    for (size_t i = 0; i < milestones.size() && milestones[i].points <= currentExperience; ++i) {
        MetagameMilestone& milestone = milestones[i];
        if (milestone.completed) continue;
        milestone.completed = changed = true;
        previousExperience = milestone.points;
        level = milestone.index + 1;
        nextExperience = milestones[std::min(i + 1, milestones.size() - 1)].points;
    }
    return changed;
}

}  // namespace Stratolance
