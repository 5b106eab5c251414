#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Number of videos that the player has watched at one placement.
struct AdsLimitInfo {
    int watchedAds = 0;
    /// Time in UTC at which the count starts again at 0.
    Engine::DateTime expirationTime;
};

class MetagameAdsRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Watched videos by placement id.
    using WatchedAds = Engine::OrderedMap<std::string, AdsLimitInfo>;
    void GetWatchedAdsData(OnSuccess<WatchedAds> success, OnFailure failure = {});
};

}  // namespace Stratolance
