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

/// Indices of milestones by lane, which is one of BattlePassLanes.
using BattlePassMilestonesByLane = Engine::OrderedMap<int, std::vector<int>>;

/// Reward of one milestone in one lane.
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

    /// Returns whether the player can claim the reward once its milestone is completed. Pass false for includePaintJob
    /// to leave out paint jobs, which are claimed one by one because the player chooses an aircraft for each.
    bool IsClaimable(bool paidForPremium, bool includePaintJob) const;
};

struct MetagameMilestone {
    /// Also the position in MetagameBattlePass::milestones.
    int index = 0;
    /// Total experience that completes the milestone.
    int64_t points = 0;
    bool completed = false, claimed = false;
    std::vector<MetagameBattlePassAchievement> achievements;
    std::string theme;

    explicit MetagameMilestone(const protos::Milestone& message);

    /// Null if the milestone has no reward in this lane.
    const MetagameBattlePassAchievement* GetAchievementForLane(int lane) const;
    /// Null if the reward in this lane isn't a paint job.
    const PaintJobConfig* TryGetPaintJob(int lane, const PaintJobData& paintJobs) const;
    void SetClaimed(int lane);
};

struct BattlePassMission {
    /// Also the localization key of the mission's text.
    std::string missionType;
    int slot = 0, score = 0, targetScore = 0, xpReward = 0;
    /// Id of the aircraft that the mission must be flown with. Empty if any aircraft will do.
    std::string requiredAircraft;

    explicit BattlePassMission(const protos::BattlePassMission& message);

    bool IsPremium() const { return slot == BattlePassMissions::PremiumSlot; }
};

struct MetagameBattlePass {
    int64_t id = 0;
    std::string type, localizedShortName, localizedLongName;
    bool paidForPremium = false;
    /// Store product that unlocks the premium lane.
    std::string premiumProductId;
    std::string theme;
    Engine::DateTime startDate, endDate;
    int level = 0;
    /// The player's experience, and the experience required for the next and for the last completed milestone.
    int64_t currentExperience = 0, nextExperience = 0, previousExperience = 0;
    std::vector<MetagameMilestone> milestones;
    std::vector<BattlePassMission> missions;
    Engine::DateTime missionRefreshTime;

    explicit MetagameBattlePass(const protos::BattlePass& message);

    /// Returns whether the pass must be fetched again, because it has ended or has new missions.
    bool IsExpired() const;
    /// Returns the progress to the next milestone, from 0 to 1. Returns 1 if all milestones are completed.
    float ProgressToNextLevel() const;
    /// Returns the milestone at which the list opens: the first completed one with an unclaimed reward, or else the
    /// last completed one.
    int GetFirstUnclaimedMilestoneIndex() const;
    BattlePassMilestonesByLane GetClaimableMilestones(bool includePaintJob) const;
    int GetAvailableClaimsCount(bool includePaintJob) const;

    void SyncMissions(const Engine::OrderedMap<int, int>& scoresBySlot);
    /// Adds experience. Returns whether that completed a milestone.
    bool SyncExperience(int64_t xpDelta);
};

}  // namespace Stratolance
