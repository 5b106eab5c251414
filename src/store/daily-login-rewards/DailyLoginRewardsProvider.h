#pragma once

#include "platform/services/metagameconnection/IMetagameRequestHandler.h"
#include "store/daily-login-rewards/DailyLoginRewardsConfig.h"

namespace Harrowen::DailyLoginRewards {

/// Fetches the player's calendars and takes what they give. A reward is given before the server has answered.
class DailyLoginRewardsProvider final : public Engine::Object {
public:
    using Deliverer = std::function<void(const Content& content)>;

    DailyLoginRewardsProvider(MetagameBase::IMetagameRequestHandler& requestHandler, Deliverer deliver)
        : requestHandler(requestHandler), deliver(std::move(deliver)) {}

    DailyLoginRewardsConfigProvider configs;

    /// Also those that are over. The list shares its tracks with this object, which changes them.
    Engine::Task<MetagameReply<TrackList>> GetAllRewardTracks();
    /// Ask the track first whether the day can be collected. The placement is where in the game it was done.
    Engine::Task<std::optional<MetagameError>> CollectTrackReward(std::string trackId, int day, std::string placement);

private:
    std::shared_ptr<PlayerRewardTrack>* FindActive(const std::string& trackId);

    MetagameBase::IMetagameRequestHandler& requestHandler;
    Deliverer deliver;
    TrackList tracks;
};

}  // namespace Harrowen::DailyLoginRewards
