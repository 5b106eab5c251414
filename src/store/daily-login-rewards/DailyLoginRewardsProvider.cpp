/*
 * Keeps the player's reward tracks and mirrors the server's state in them. GetAllRewardTracks
 * replaces the whole list, while CollectTrackReward first delivers the reward and updates the
 * local track, then asks the server and puts its version of the track in place. Replies pass
 * through ConvertRewardTrack, whose exceptions become an error for the caller. Both operations
 * report to analytics once the reply could be read.
 */
#include "store/daily-login-rewards/DailyLoginRewardsProvider.h"

#include <google/protobuf/empty.pb.h>

#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "libs/analytics/Analytics.h"
#include "libs/logging/Logger.h"
#include "protocol/platform/analytics/daily_login_rewards.pb.h"
#include "store/daily-login-rewards/collect_track_reward_args.pb.h"
#include "store/daily-login-rewards/collect_track_reward_response.pb.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"
#include "store/purchases/AskServer.h"

namespace Harrowen::DailyLoginRewards {
namespace {

namespace Catalog = catalog::modules::dailyloginrewards;
namespace Wire = protos::v1::daily;

/// Returns the device's time. We don't use AppDateTime, because this module also serves games without a time server.
/// The time only affects what is shown; the server decides what can be collected.
Engine::DateTime DeviceNow() {
    return Engine::World::Current().Time().UtcNow();
}

// Items are reported by id only; their metadata isn't part of the event.
Catalog::DailyRewardInfo InfoOf(const PlayerRewardTrack::DailyReward& reward) {
    Catalog::DailyRewardInfo info;
    info.set_day(uint32_t(reward.day));
    for (auto& currency : reward.content.currencies) {
        auto& entry = *info.add_currency_rewards();
        entry.set_currency_type(currency.type);
        entry.set_amount(currency.amount);
    }
    for (auto& item : reward.content.items) *info.add_item_rewards() = item.id;
    return info;
}

/// Sets the fields that both events share. The expiration time is 0 if the track never expires.
template <class Event>
void Describe(const PlayerRewardTrack& track, Event& event) {
    event.set_track_id(track.trackId);
    // Analytics receives the enumerator's name as text, so renaming a ProgressionType would change
    // the reported values.
    event.set_track_progression_type(std::string(Engine::EnumName(track.progressionType)));
    event.mutable_expiration_time()->set_seconds(track.expiresAt ? track.expiresAt->ToUnixSeconds() : 0);
}

void ReportActiveTracks(const TrackList& tracks) {
    Catalog::ActiveRewardTracks event;
    for (auto& track : tracks) {
        if (track->IsInactive(DeviceNow())) continue;
        auto& entry = *event.add_tracks();
        Describe(*track, entry);
        entry.set_has_claimed_all_rewards(false);
        entry.mutable_next_claim_available_after_time()->set_seconds(track->nextClaimAfter.ToUnixSeconds());
        // Sorts a copy, because the tracks are shared with the callers of GetAllRewardTracks and
        // reporting must not reorder their days.
        auto days = track->dailyRewards;
        std::ranges::stable_sort(days, {}, &PlayerRewardTrack::DailyReward::day);
        // The status picks the list that the day is added to; what is neither Locked nor Claimed
        // counts as collected. With day 1 Collected, day 2 Claimed and day 3 Locked, each list
        // gets one entry.
        for (auto& day : days) {
            *(day.status == RewardStatus::Locked    ? entry.add_locked_rewards()
              : day.status == RewardStatus::Claimed ? entry.add_claimed_rewards()
                                                    : entry.add_collected_rewards()) = InfoOf(day);
        }
    }
    Dravo::Analytics::SendEvent(event);
}

void ReportCollected(const PlayerRewardTrack& track, int day, const std::string& placement) {
    Catalog::CollectRewards event;
    Describe(track, event);
    event.set_has_collected_all_rewards(track.status == TrackStatus::FullyCompleted);
    event.set_location(placement);
    // If the track doesn't contain the day, the field stays unset and the event is sent without
    // it.
    if (auto reward = track.RewardForDay(day)) *event.mutable_collected_reward() = InfoOf(*reward);
    Dravo::Analytics::SendEvent(event);
}

MetagameError Unreadable(const std::exception& error) {
    Logging::Logger::GetLogger()->LogError(error, "The daily rewards can't be read");
    return {std::string(Quenza::ErrorCodes::BadReply), error.what(), {}};
}

}  // namespace

// Returns the place in the list and not just the track, so that the caller can put another track
// there. The pointer is invalid once tracks is replaced or grows. Inactive tracks are passed over,
// so one that is over can't hide an active one with the same id.
std::shared_ptr<PlayerRewardTrack>* DailyLoginRewardsProvider::FindActive(const std::string& trackId) {
    auto found = std::ranges::find_if(
        tracks, [&](auto& track) { return track->trackId == trackId && !track->IsInactive(DeviceNow()); });
    return found == tracks.end() ? nullptr : &*found;
}

Engine::Task<MetagameReply<TrackList>> DailyLoginRewardsProvider::GetAllRewardTracks() {
    const auto reply = co_await Store::AskServer<Wire::GetAllRewardTracksResponse>(
        requestHandler, "metagame.dailyLoginRewardsHandler.getAllPlayerRewardTracks", google::protobuf::Empty());
    if (reply.error) co_return MetagameReply<TrackList>{{}, reply.error};
    // Converts into a separate list first. If a single track can't be read, the whole reply is
    // refused and the old list remains untouched.
    TrackList received;
    try {
        for (auto& track : reply->reward_tracks()) received.push_back(ConvertRewardTrack(track));
    } catch (const std::invalid_argument& error) {
        co_return MetagameReply<TrackList>{{}, Unreadable(error)};
    }
    // Copies the pointers, not the tracks: the caller's list shows the changes that Collect makes,
    // but not tracks that are added or swapped here later. Tracks that were built from a
    // configuration are dropped.
    tracks = received;
    ReportActiveTracks(tracks);
    co_return MetagameReply<TrackList>{received, {}};
}

// The arguments are taken by value, because they are needed again after the server's answer, when
// the caller's own strings may be gone.
Engine::Task<std::optional<MetagameError>> DailyLoginRewardsProvider::CollectTrackReward(std::string trackId, int day,
                                                                                         std::string placement) {
    auto* active = FindActive(trackId);
    if (!active) co_return Errors::RewardTrackNotFound;
    // Holds the track itself from here on, because the push_back below can move the list's
    // elements and make active invalid.
    const auto track = *active;
    const PlayerRewardTrack::DailyReward* reward = track->RewardForDay(day);
    if (!reward) co_return Errors::NoRewardsForGivenDay;
    // Only the existence of the day is checked above, not its status. Without a prior CanCollect,
    // a Locked or already Collected day would be delivered too.
    deliver(reward->content);
    track->Collect(day);
    if (track->status == TrackStatus::FullyCompleted) {
        // Lets the next track appear at once, with a newly made id, until GetAllRewardTracks
        // brings the server's list. Null means that there is no usable successor, and then nothing
        // is added.
        if (auto next = configs.BuildRewardTrackFromConfig(Engine::NewUuid(), track->nextTrackId)) {
            tracks.push_back(std::move(next));
        }
    }

    Wire::CollectTrackRewardArgs args;
    args.set_track_id(trackId);
    args.set_day(uint32_t(day));
    const auto reply = co_await Store::AskServer<Wire::CollectTrackRewardResponse>(
        requestHandler, "metagame.dailyLoginRewardsHandler.collectTrackReward", args);
    // The server's error is passed on as it is; the delivery and the local status from above
    // remain.
    if (reply.error) co_return reply.error;
    try {
        const auto updated = ConvertRewardTrack(reply->updated_reward_track());
        // Searches again, because the list may have been replaced or extended while the coroutine
        // waited. If the track is no longer there or no longer active, the list stays as it is.
        if (auto* old = FindActive(trackId)) *old = updated;
        // Uses the server's version of the track, so the event states what the server has
        // confirmed.
        ReportCollected(*updated, day, placement);
    } catch (const std::invalid_argument& error) {
        co_return Unreadable(error);
    }
    co_return std::nullopt;
}

}  // namespace Harrowen::DailyLoginRewards
