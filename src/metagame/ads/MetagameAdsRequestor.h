#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// How many videos the player has watched at one place of the game.
struct AdsLimitInfo {
    int watchedAds = 0;
    /// In UTC. The count starts again then.
    Engine::DateTime expirationTime;
};

class MetagameAdsRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// By placement.
    using WatchedAds = Engine::OrderedMap<std::string, AdsLimitInfo>;
    void GetWatchedAdsData(OnSuccess<WatchedAds> success, OnFailure failure = {});
};

}  // namespace Stratolance
