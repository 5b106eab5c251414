#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/events/StratoCupData.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class ClaimRewardsResponse;
class GetPlayerPerfomanceResponse;
}  // namespace protos

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

enum class StratoCupState {
    None,
    /// Announced, but not begun.
    Starting,
    Ongoing,
    /// Over; its rewards can be had.
    Claim,
    Expired,
};

/// Where the player stands in the cup, and how far the cup has come.
class MetagameStratoCupCache final : public MetagameCache<MetagameStratoCupCache> {
public:
    MetagameStratoCupCache(const RemoteConfigCollection& configs, const MetagameCacheCollection& caches)
        : configs(configs), caches(caches) {}

    void UpdateCache(const protos::GetPlayerPerfomanceResponse& reply);
    /// The rewards have been claimed.
    void UpdateCache(const protos::ClaimRewardsResponse& reply);

    // -1 until the first fetch

    int64_t Score() const { return score; }
    /// 1 is the top.
    int64_t AbsolutePosition() const { return absolutePosition; }
    /// As a fraction of all participants.
    double RelativePosition() const { return relativePosition; }

    /// For each of the cup's reward ranges, whether the player has reached it.
    const std::vector<bool>& AchievedRewards() const { return achievedRewards; }
    /// Also after he has claimed them.
    bool HasClaimableRewards() const;
    bool ClaimedRewards() const { return claimedRewards; }
    /// What he would get, or has got.
    const Cup::Rewards& Rewards() const { return rewards; }

    /// The cup that the player is in, with the schedule that holds for him; none while it is neither announced nor on.
    std::optional<Cup> GetActiveCup() const;
    /// Empty when there is none.
    const std::string& StratoCupUniqueId() const { return stratoCupUniqueId; }
    StratoCupState State() const { return state; }
    /// Looks at the clock.
    void UpdateState();

    // Whether the player may see it: on, or with rewards to claim, and announced

    bool IsStratoCupAvailable() const { return isAvailable; }
    bool IsStratoCupStarting() const { return isStarting; }

    /// Whether the player's standing should be fetched again.
    bool IsInvalidated() const;
    void Invalidate() { refreshedAt = {}; }

private:
    /// A cup of the configuration, and when it is for this player.
    struct Scheduled {
        const Cup* cup = nullptr;
        RepeatableStratoCupLiveOps schedule;
    };
    std::optional<Scheduled> FindActiveCup() const;
    bool MayPlay(const Cup& cup) const;

    const RemoteConfigCollection& configs;
    const MetagameCacheCollection& caches;

    int64_t score = -1, absolutePosition = -1;
    double relativePosition = -1;
    std::vector<bool> achievedRewards;
    bool claimedRewards = false;
    Cup::Rewards rewards;
    std::string stratoCupUniqueId;
    StratoCupState state = StratoCupState::None;
    bool isAvailable = false, isStarting = false;
    Engine::DateTime refreshedAt;
};

}  // namespace Stratolance
