#pragma once

#include "platform/services/metagameconnection/IMetagameClient.h"
#include "store/catalogue/StoreContent.h"

namespace protos::v1::daily {
class RewardTrack;
}

namespace Harrowen::DailyLoginRewards {

using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;
using Store::Models::Content;

enum class TrackStatus { InProgress, StreakMiss, FullyClaimed, FullyCompleted };
enum class ProgressionType { Streak, Cumulative };
enum class RewardStatus {
    Locked,
    Claimed,  // earned, but not collected by the player yet
    Collected
};

/// A calendar of daily rewards. The player earns a day by logging in, and then collects its reward.
struct PlayerRewardTrack {
    struct DailyReward {
        int day = 0;
        DailyLoginRewards::Content content;
        RewardStatus status = RewardStatus::Locked;
    };

    /// Id of this player's copy of the track.
    std::string id;
    /// Id of the configured track. Begins with its kind: "monthly", "event" or "premium".
    std::string trackId;
    /// Id of the track that starts when all rewards are collected. Empty if no track follows.
    std::string nextTrackId;
    std::vector<DailyReward> dailyRewards;
    TrackStatus status = TrackStatus::InProgress;
    DailyLoginRewards::ProgressionType progressionType = ProgressionType::Streak;
    bool canCollectAfterExpiration = false;
    Engine::DateTime nextClaimAfter;
    /// Not set if the track never expires.
    std::optional<Engine::DateTime> expiresAt;
    /// JSON text that only the game reads.
    std::string rawMetadata;

    /// Returns null if the day has no reward.
    const DailyReward* RewardForDay(int day) const;
    bool IsExpired(Engine::DateTime now) const { return expiresAt && now > *expiresAt; }
    /// Returns true if no more rewards can be collected.
    bool IsInactive(Engine::DateTime now) const {
        return status == TrackStatus::FullyCompleted || (IsExpired(now) && !canCollectAfterExpiration);
    }
    /// Returns why the day's reward can't be collected now; empty if it can.
    std::optional<MetagameError> CanCollect(int day, Engine::DateTime now) const;
    /// Marks the day as collected, without checking CanCollect.
    void Collect(int day);
};
using TrackList = std::vector<std::shared_ptr<PlayerRewardTrack>>;

namespace Errors {
extern const MetagameError RewardTrackNotFound, NoRewardsForGivenDay, CantCollectFromInactiveTrack,
    CanCollectRewardThatIsNotClaimed;
}

/// Throws std::invalid_argument if the message is incomplete or contains unknown values.
std::shared_ptr<PlayerRewardTrack> ConvertRewardTrack(const protos::v1::daily::RewardTrack& message);

}  // namespace Harrowen::DailyLoginRewards
