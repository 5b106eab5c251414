/*
 * Holds the login reward tracks of the last successful fetch and looks them up by id or by the
 * start of an id. Both a success and a failure set answered and notify observers, so a failed
 * fetch also counts as an answer. Lookups go through TracksOf, which leaves out tracks that have
 * expired by the time of the call.
 */
#include "metagame/dailyrewards/MetagameDailyLoginRewardsCache.h"

#include "libs/clock/AppDateTime.h"

namespace Stratolance {

using Harrowen::DailyLoginRewards::RewardStatus;

void MetagameDailyLoginRewardsCache::UpdateCache(Harrowen::DailyLoginRewards::TrackList newTracks) {
    tracks = std::move(newTracks);
    answered = true;
    NotifyObservers();
}

// Keeps the tracks of an earlier fetch, which can still be shown.
void MetagameDailyLoginRewardsCache::Miss() {
    answered = true;
    NotifyObservers();
}

std::vector<MetagameDailyLoginRewardsCache::Track> MetagameDailyLoginRewardsCache::TracksOf(
    std::string_view kind) const {
    std::vector<Track> found;
    for (auto& track : tracks) {
        // The kind is matched against the start of the id, and the order of the fetched list is
        // kept.
        if (track->trackId.starts_with(kind) && !track->IsExpired(AppDateTime::UtcNow())) found.push_back(track);
    }
    return found;
}
MetagameDailyLoginRewardsCache::Track MetagameDailyLoginRewardsCache::FirstOf(std::string_view kind) const {
    const auto found = TracksOf(kind);
    return found.empty() ? nullptr : found[0];
}
MetagameDailyLoginRewardsCache::Track MetagameDailyLoginRewardsCache::GetTrackByID(std::string_view trackId) const {
    for (auto& track : TracksOf(trackId)) {
        // TracksOf also returns longer ids: "daily1" would find "daily10" too. Hence the exact
        // comparison.
        if (track->trackId == trackId) return track;
    }
    return nullptr;
}

int MetagameDailyLoginRewardsCache::GetClaimableRewardDayFromTrack(std::string_view trackId) const {
    if (const Track track = GetTrackByID(trackId)) {
        for (auto& reward : track->dailyRewards) {
            if (reward.status == RewardStatus::Claimed) return reward.day;
        }
    }
    return -1;
}

int MetagameDailyLoginRewardsCache::Claimable(const std::vector<Track>& tracks) {
    int count = 0;
    for (auto& track : tracks) {
        // Lookups such as FirstOf return null if nothing matches, so a list built from them can
        // contain null.
        if (track)
            count += int(std::ranges::count(track->dailyRewards, RewardStatus::Claimed,
                                            &PlayerRewardTrack::DailyReward::status));
    }
    return count;
}

}  // namespace Stratolance
