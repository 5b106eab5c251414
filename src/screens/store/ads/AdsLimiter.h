#pragma once

#include "metagame/ads/MetagameAdsRequestor.h"

namespace Stratolance {

class RemoteConfigCollection;

/// Counts how many videos the player may still watch in each placement. The server counts too, and its count decides.
class AdsLimiter final : public Engine::Object {
public:
    AdsLimiter(MetagameAdsRequestor& requestor, const RemoteConfigCollection& configs)
        : requestor(requestor), configs(configs) {}

    /// Fetches the counts from the server, once. No video may be watched before they have arrived.
    void RequestWatchedAds();
    /// Fetches the counts again after a lost connection, because the player may have watched videos on another device.
    void CountAnew();
    bool IsPossibleToWatchAds(const std::string& placementName) const;
    /// Call it when a video of this placement was watched.
    void IncrementWatchedAds(const std::string& placementName);
    /// Resets the counts whose period is over. Call it every frame.
    void Update();

private:
    Engine::DateTime EndOfWindow(const std::string& placementName) const;

    MetagameAdsRequestor& requestor;
    const RemoteConfigCollection& configs;
    std::optional<MetagameAdsRequestor::WatchedAds> adsLimitInfos;
};

}  // namespace Stratolance
