#pragma once

#include "metagame/cache/MetagameCache.h"
#include "store/daily-login-rewards/PlayerRewardTrack.h"

namespace Stratolance {

/// The player's calendars of daily login rewards. The functions leave out calendars that have ended.
class MetagameDailyLoginRewardsCache final : public MetagameCache<MetagameDailyLoginRewardsCache> {
public:
    using PlayerRewardTrack = Harrowen::DailyLoginRewards::PlayerRewardTrack;
    using Track = std::shared_ptr<const PlayerRewardTrack>;

    void UpdateCache(Harrowen::DailyLoginRewards::TrackList newTracks);
    /// Records that the fetch failed, so that HasAnswer returns true and nobody waits for the calendars.
    void Miss();
    /// Returns whether a fetch has ended, successfully or not, since the game started.
    bool HasAnswer() const { return answered; }

    // The following functions return null or an empty list if there is no such calendar.

    Track GetTrackByID(std::string_view trackId) const;
    Track GetMonthlyTrack() const { return FirstOf("monthly"); }
    Track GetEventTrack() const { return FirstOf("event"); }
    std::vector<Track> GetPremiumTracks() const { return TracksOf("premium"); }

    /// Returns the first day of the calendar whose reward can be collected, or -1 if there is none.
    int GetClaimableRewardDayFromTrack(std::string_view trackId) const;
    int GetClaimableRewardsCount() const { return Claimable(TracksOf("")); }
    int GetClaimableMonthlyRewardsCount() const { return Claimable({GetMonthlyTrack()}); }
    int GetClaimableEventRewardsCount() const { return Claimable({GetEventTrack()}); }
    int GetClaimablePremiumRewardsCount() const { return Claimable(GetPremiumTracks()); }

private:
    std::vector<Track> TracksOf(std::string_view kind) const;
    Track FirstOf(std::string_view kind) const;
    static int Claimable(const std::vector<Track>& tracks);

    Harrowen::DailyLoginRewards::TrackList tracks;
    bool answered = false;
};

}  // namespace Stratolance
