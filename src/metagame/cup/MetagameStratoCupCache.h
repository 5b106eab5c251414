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
    /// Announced, but not started yet.
    Starting,
    Ongoing,
    /// Ended. The player can claim their rewards.
    Claim,
    Expired,
};

/// The player's result in the Strato Cup, and the current phase of the cup.
class MetagameStratoCupCache final : public MetagameCache<MetagameStratoCupCache> {
public:
    MetagameStratoCupCache(const RemoteConfigCollection& configs, const MetagameCacheCollection& caches)
        : configs(configs), caches(caches) {}

    void UpdateCache(const protos::GetPlayerPerfomanceResponse& reply);
    /// Marks the rewards as claimed.
    void UpdateCache(const protos::ClaimRewardsResponse& reply);

    // The following functions return -1 before the first fetch.

    int64_t Score() const { return score; }
    /// Rank in the cup, starting at 1.
    int64_t AbsolutePosition() const { return absolutePosition; }
    /// Rank divided by the number of participants, from 0 to 1.
    double RelativePosition() const { return relativePosition; }

    /// For each reward range of the cup, whether the player has reached it.
    const std::vector<bool>& AchievedRewards() const { return achievedRewards; }
    /// Returns whether the player has earned rewards. Stays true after they were claimed: see ClaimedRewards.
    bool HasClaimableRewards() const;
    bool ClaimedRewards() const { return claimedRewards; }
    /// Rewards that the player has earned, or will earn if they keep their rank.
    const Cup::Rewards& Rewards() const { return rewards; }

    /// Returns the player's cup from the configuration, with the dates that apply to the player. Empty if no cup is
    /// announced or running.
    std::optional<Cup> GetActiveCup() const;
    /// Empty if the player is in no cup.
    const std::string& StratoCupUniqueId() const { return stratoCupUniqueId; }
    StratoCupState State() const { return state; }
    /// Updates the state to the current time. Notifies observers if it has changed.
    void UpdateState();

    // Both are false if the player may not take part. The cup is available while it runs or its rewards can be claimed,
    // and starting while it is only announced.

    bool IsStratoCupAvailable() const { return isAvailable; }
    bool IsStratoCupStarting() const { return isStarting; }

    /// Returns whether the player could take part in a cup that they don't know of yet: it was announced after the last
    /// fetch.
    bool IsCupUnknown() const;

    /// Returns whether the player's result must be fetched again.
    bool IsInvalidated() const;
    void Invalidate() { refreshedAt = {}; }

private:
    /// A cup from the configuration, with the dates that apply to this player.
    struct Scheduled {
        const Cup* cup = nullptr;
        RepeatableStratoCupLiveOps schedule;
    };
    /// Returns the first cup that is announced or running, is meant for the player and fulfils the condition.
    template <class Condition>
    std::optional<Scheduled> FindCup(Condition isWanted) const;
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
