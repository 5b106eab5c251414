/*
 * Holds the rules for collecting daily rewards and converts the server's track messages.
 * ConvertRewardTrack builds a complete track or throws std::invalid_argument; the small converters
 * before it map the protocol's enums to the game's own. On a finished track, CanCollect decides
 * whether a day may be collected, and Collect then records it without checking again, so callers
 * must keep that order.
 */
#include "store/daily-login-rewards/PlayerRewardTrack.h"

#include "store/daily-login-rewards/reward_track.pb.h"

namespace Harrowen::DailyLoginRewards {
namespace {

namespace Wire = protos::v1::daily;

// Protobuf gives an enum field that wasn't sent the value 0, so that is spelled out as a word. A
// track status of 7 gives "invalid track status 7", and 0 gives "invalid track status Invalid".
// Being noreturn, it lets the converters end without a return value.
[[noreturn]] void RefuseValue(const std::string& problem, int value) {
    throw std::invalid_argument(problem + (value == 0 ? "Invalid" : std::to_string(value)));
}

// Numbers without a case of their own, such as a status that only a newer server knows, are
// refused instead of being mapped to some default. The exception has to be a
// std::invalid_argument, the type that DailyLoginRewardsProvider catches.
TrackStatus ToTrackStatus(Wire::RewardTrackStatus status) {
    switch (status) {
        case Wire::IN_PROGRESS:
            return TrackStatus::InProgress;
        case Wire::STREAK_MISS:
            return TrackStatus::StreakMiss;
        case Wire::FULLY_CLAIMED:
            return TrackStatus::FullyClaimed;
        case Wire::FULLY_COLLECTED:
            // The two sides use different names here. It is the same status that Collect sets on
            // the device after the last reward.
            return TrackStatus::FullyCompleted;
        default:
            RefuseValue("invalid track status ", status);
    }
}
ProgressionType ToProgressionType(Wire::ProgressionType type) {
    switch (type) {
        case Wire::CUMULATIVE:
            return ProgressionType::Cumulative;
        case Wire::STREAK:
            return ProgressionType::Streak;
        default:
            RefuseValue("invalid progression type", type);
    }
}
RewardStatus ToDailyRewardStatus(Wire::DailyRewardStatus status) {
    switch (status) {
        case Wire::LOCKED:
            return RewardStatus::Locked;
        case Wire::CLAIMED:
            return RewardStatus::Claimed;
        case Wire::COLLECTED:
            return RewardStatus::Collected;
        default:
            RefuseValue("invalid daily reward status", status);
    }
}

}  // namespace

const MetagameError Errors::RewardTrackNotFound{"404", "Reward track not found", {}};
const MetagameError Errors::NoRewardsForGivenDay{"404", "can't collect from a day that has no rewards", {}};
const MetagameError Errors::CantCollectFromInactiveTrack{"403", "can't collect reward from inactive track", {}};
const MetagameError Errors::CanCollectRewardThatIsNotClaimed{
    "403", "cannot collect a reward that is not in claimed state", {}};

// The pointer leads into dailyRewards and is only valid while no days are added or removed.
// Collect changes a status in place, so the pointer survives it.
const PlayerRewardTrack::DailyReward* PlayerRewardTrack::RewardForDay(int day) const {
    auto found = std::ranges::find(dailyRewards, day, &DailyReward::day);
    return found == dailyRewards.end() ? nullptr : &*found;
}

// The order of the checks decides which error the player gets: on an inactive track even a day
// that doesn't exist gives CantCollectFromInactiveTrack. Locked and Collected days both fail the
// last check.
std::optional<MetagameError> PlayerRewardTrack::CanCollect(int day, Engine::DateTime now) const {
    if (IsInactive(now)) return Errors::CantCollectFromInactiveTrack;
    const DailyReward* reward = RewardForDay(day);
    if (!reward) return Errors::NoRewardsForGivenDay;
    if (reward->status != RewardStatus::Claimed) return Errors::CanCollectRewardThatIsNotClaimed;
    return std::nullopt;
}

// Does nothing for an unknown day, and a second call for the same day changes nothing more.
void PlayerRewardTrack::Collect(int day) {
    auto found = std::ranges::find(dailyRewards, day, &DailyReward::day);
    if (found == dailyRewards.end()) return;
    found->status = RewardStatus::Collected;
    const bool all =
        std::ranges::all_of(dailyRewards, [](auto& reward) { return reward.status == RewardStatus::Collected; });
    // With days 1 and 2 Collected and day 3 Claimed, Collect(3) completes the track. If one day is
    // still Locked or Claimed, the track's status stays as it was.
    if (all) status = TrackStatus::FullyCompleted;
}

std::shared_ptr<PlayerRewardTrack> ConvertRewardTrack(const Wire::RewardTrack& message) {
    auto track = std::make_shared<PlayerRewardTrack>();
    for (auto& day : message.daily_rewards()) {
        if (!day.has_rewards()) throw std::invalid_argument("a day of track " + message.track_id() + " has no rewards");
        // The reference is only good for this round of the loop, as the next emplace_back can move
        // the elements. The days keep the server's order, so code that needs them by number has to
        // sort them.
        auto& reward = track->dailyRewards.emplace_back();
        reward.day = int(day.day());
        reward.status = ToDailyRewardStatus(day.status());
        for (auto& currency : day.rewards().currencies()) {
            reward.content.currencies.push_back({currency.name(), currency.amount()});
        }
        for (auto& item : day.rewards().items()) reward.content.items.push_back({item.id(), item.metadata()});
    }
    // This time is required, while the expiration below is optional. Without the check, a missing
    // time would be read as second 0 and the next reward would seem available since 1970.
    if (!message.has_next_claim_available_after()) {
        throw std::invalid_argument("track " + message.track_id() + " has no time for its next reward");
    }
    track->id = message.id();
    track->trackId = message.track_id();
    track->nextTrackId = message.next_track_id();
    track->status = ToTrackStatus(message.reward_track_status());
    track->progressionType = ToProgressionType(message.progression_type());
    track->canCollectAfterExpiration = message.can_collect_claimed_rewards_after_expiration();
    // Only whole seconds are used; a fraction in nanos is dropped.
    track->nextClaimAfter = Engine::DateTime::FromUnixSeconds(message.next_claim_available_after().seconds());
    // If no time was sent, expiresAt stays empty, which stands for a track that never expires.
    if (message.has_expiration_time()) {
        track->expiresAt = Engine::DateTime::FromUnixSeconds(message.expiration_time().seconds());
    }
    track->rawMetadata = message.metadata();
    return track;
}

}  // namespace Harrowen::DailyLoginRewards
