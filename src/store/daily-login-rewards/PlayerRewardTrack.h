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
    Claimed,  // earned, and waiting for the player to take it
    Collected
};

/// A calendar: days that the player earns by coming back, each with a reward.
struct PlayerRewardTrack {
    struct DailyReward {
        int day = 0;
        DailyLoginRewards::Content content;
        RewardStatus status = RewardStatus::Locked;
    };

    /// Of this player's copy.
    std::string id;
    /// The configured one, which begins with its kind: "monthly", "event", "premium".
    std::string trackId;
    /// What follows once all is collected; empty for nothing.
    std::string nextTrackId;
    /// By day.
    std::vector<DailyReward> dailyRewards;
    TrackStatus status = TrackStatus::InProgress;
    DailyLoginRewards::ProgressionType progressionType = ProgressionType::Streak;
    bool canCollectAfterExpiration = false;
    Engine::DateTime nextClaimAfter;
    /// None: never.
    std::optional<Engine::DateTime> expiresAt;
    /// JSON text for the game.
    std::string rawMetadata;

    /// Null for a day without a reward.
    const DailyReward* RewardForDay(int day) const;
    bool IsExpired(Engine::DateTime now) const { return expiresAt && now > *expiresAt; }
    /// Nothing can be had from it any more.
    bool IsInactive(Engine::DateTime now) const {
        return status == TrackStatus::FullyCompleted || (IsExpired(now) && !canCollectAfterExpiration);
    }
    /// Why the day's reward can't be had now; none when it can.
    std::optional<MetagameError> CanCollect(int day, Engine::DateTime now) const;
    /// Whatever CanCollect says.
    void Collect(int day);
};
using TrackList = std::vector<std::shared_ptr<PlayerRewardTrack>>;

namespace Errors {
extern const MetagameError RewardTrackNotFound, NoRewardsForGivenDay, CantCollectFromInactiveTrack,
    CanCollectRewardThatIsNotClaimed;
}

/// Throws std::invalid_argument for a message that makes no sense.
std::shared_ptr<PlayerRewardTrack> ConvertRewardTrack(const protos::v1::daily::RewardTrack& message);

}  // namespace Harrowen::DailyLoginRewards
