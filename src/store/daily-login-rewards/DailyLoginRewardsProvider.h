#pragma once

#include "platform/services/metagameconnection/IMetagameRequestHandler.h"
#include "store/daily-login-rewards/DailyLoginRewardsConfig.h"

namespace Harrowen::DailyLoginRewards {

/// Fetches the player's reward tracks and collects their rewards. The player receives a reward before the server has
/// confirmed it.
class DailyLoginRewardsProvider final : public Engine::Object {
public:
    using Deliverer = std::function<void(const Content& content)>;

    DailyLoginRewardsProvider(MetagameBase::IMetagameRequestHandler& requestHandler, Deliverer deliver)
        : requestHandler(requestHandler), deliver(std::move(deliver)) {}

    DailyLoginRewardsConfigProvider configs;

    /// Fetches all tracks, including those that are over. The returned list shares its tracks with this object, which
    /// changes them when rewards are collected.
    Engine::Task<MetagameReply<TrackList>> GetAllRewardTracks();
    /// Collects the reward of a day. Check PlayerRewardTrack::CanCollect first. The placement says where in the game
    /// the player did it, for analytics.
    Engine::Task<std::optional<MetagameError>> CollectTrackReward(std::string trackId, int day, std::string placement);

private:
    std::shared_ptr<PlayerRewardTrack>* FindActive(const std::string& trackId);

    MetagameBase::IMetagameRequestHandler& requestHandler;
    Deliverer deliver;
    TrackList tracks;
};

}  // namespace Harrowen::DailyLoginRewards
