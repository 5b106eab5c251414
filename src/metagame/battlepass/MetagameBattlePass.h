#pragma once

#include <string>
#include <vector>

#include "data/economy/Reward.h"
#include "data/progress/BattlePassRules.h"
#include "engine/base/Time.h"

namespace protos {
class Achievement;
class BattlePass;
class BattlePassMission;
class Milestone;
}  // namespace protos

namespace Stratolance {

struct PaintJobConfig;
class PaintJobData;

/// Indices of milestones by lane.
using BattlePassMilestonesByLane = Engine::OrderedMap<int, std::vector<int>>;

/// What one lane of a milestone gives.
struct MetagameBattlePassAchievement {
    struct Lootbox {
        std::string quality;
        int amount = 0;
    };

    int lane = 0;
    std::string laneName;
    std::vector<Lootbox> lootboxes;
    Reward reward;
    bool claimed = false;

    explicit MetagameBattlePassAchievement(const protos::Achievement& message);

    /// Paint jobs are claimed one by one, as the player picks an aircraft for them.
    bool IsClaimable(bool paidForPremium, bool includePaintJob) const;
};

struct MetagameMilestone {
    /// Also its place in the pass.
    int index = 0;
    /// The experience that completes it.
    int64_t points = 0;
    bool completed = false, claimed = false;
    std::vector<MetagameBattlePassAchievement> achievements;
    std::string theme;

    explicit MetagameMilestone(const protos::Milestone& message);

    /// Null when there is none.
    const MetagameBattlePassAchievement* GetAchievementForLane(int lane) const;
    /// Null when the lane gives no paint job.
    const PaintJobConfig* TryGetPaintJob(int lane, const PaintJobData& paintJobs) const;
    void SetClaimed(int lane);
};

struct BattlePassMission {
    /// Also the key of its text.
    std::string missionType;
    int slot = 0, score = 0, targetScore = 0, xpReward = 0;
    /// Empty when any will do.
    std::string requiredAircraft;

    explicit BattlePassMission(const protos::BattlePassMission& message);

    bool IsPremium() const { return slot == BattlePassMissions::PremiumSlot; }
};

struct MetagameBattlePass {
    int64_t id = 0;
    std::string type, localizedShortName, localizedLongName;
    bool paidForPremium = false;
    /// Of the store; unlocks the premium lane.
    std::string premiumProductId;
    std::string theme;
    Engine::DateTime startDate, endDate;
    int level = 0;
    /// The player's, and that of the milestones around it.
    int64_t currentExperience = 0, nextExperience = 0, previousExperience = 0;
    std::vector<MetagameMilestone> milestones;
    std::vector<BattlePassMission> missions;
    Engine::DateTime missionRefreshTime;

    explicit MetagameBattlePass(const protos::BattlePass& message);

    /// Whether it should be fetched again.
    bool IsExpired() const;
    /// From 0 to 1; 1 when there is nothing more to reach.
    float ProgressToNextLevel() const;
    /// Where the list of milestones should open: the last completed one when nothing waits.
    int GetFirstUnclaimedMilestoneIndex() const;
    BattlePassMilestonesByLane GetClaimableMilestones(bool includePaintJob) const;
    int GetAvailableClaimsCount(bool includePaintJob) const;

    void SyncMissions(const Engine::OrderedMap<int, int>& scoresBySlot);
    /// Whether that completed a milestone.
    bool SyncExperience(int64_t xpDelta);
};

}  // namespace Stratolance
