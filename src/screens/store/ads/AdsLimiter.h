#pragma once

#include "metagame/ads/MetagameAdsRequestor.h"

namespace Stratolance {

class RemoteConfigCollection;

/// Knows how many videos each placement may still show. The server counts too, and decides.
class AdsLimiter final : public Engine::Object {
public:
    AdsLimiter(MetagameAdsRequestor& requestor, const RemoteConfigCollection& configs)
        : requestor(requestor), configs(configs) {}

    /// Once; until the server has answered, no video may be watched.
    void RequestWatchedAds();
    /// Asks again, after a time without the server: the player may have watched some on another device.
    void CountAnew();
    bool IsPossibleToWatchAds(const std::string& placementName) const;
    /// For a placement that it has allowed.
    void IncrementWatchedAds(const std::string& placementName);
    /// Begins counts anew whose time is over. For each frame.
    void Update();

private:
    Engine::DateTime EndOfWindow(const std::string& placementName) const;

    MetagameAdsRequestor& requestor;
    const RemoteConfigCollection& configs;
    std::optional<MetagameAdsRequestor::WatchedAds> adsLimitInfos;
};

}  // namespace Stratolance
