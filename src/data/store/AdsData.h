#pragma once

#include <cmath>

#include "data/RemoteConfigurableData.h"
#include "engine/base/Describe.h"

namespace Stratolance {

/// Of the videos at one place of the game.
struct AdsLimit {
    bool enabled = false;
    int watchedAdsLimit = 0;
    /// After which the count begins again.
    int timeToResetCountInMinutes = 1440;
    /// What a video brings: diamonds or fuel.
    int rewardCount = 0;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("WatchedAdsLimit", watchedAdsLimit);
        fields("TimeToResetCountInMinutes", timeToResetCountInMinutes)("RewardCount", rewardCount);
    }
};

struct AdsConfig {
    /// By which the provider of the videos knows the game. Empty for the one in the settings.
    std::string appKey;
    bool enabled = false, enableDebugLog = false, shouldInitializeAdQuality = false, shouldTrackNetworkState = false;
    /// Seconds that a video takes off the wait for a box, by the box's quality.
    Engine::OrderedMap<std::string, int64_t> timeToSkipPerLootboxQuality;
    /// By placement.
    Engine::OrderedMap<std::string, AdsLimit> adsLimits;

    void Describe(Engine::Fields& fields) {
        fields("AppKey", appKey)("Enabled", enabled)("EnableDebugLog", enableDebugLog);
        fields("ShouldInitializeAdQuality", shouldInitializeAdQuality);
        fields("ShouldTrackNetworkState", shouldTrackNetworkState);
        fields("TimeToSkipPerLootboxQuality", timeToSkipPerLootboxQuality)("AdsLimits", adsLimits);
    }
};

/// Videos that players watch for a reward.
class AdsData : public RemoteConfigurableData<AdsConfig> {
public:
    const AdsConfig& Config() const { return RemoteConfig(); }
    /// One that is switched off for an unknown placement.
    AdsLimit GetAdsLimitByPlacement(std::string_view name) const {
        const AdsLimit* limit = RemoteConfig().adsLimits.Find(name);
        return limit ? *limit : AdsLimit();
    }
    /// Rounded up; 0 for boxes that videos don't speed up.
    int GetMinutesToSkipByLootboxQuality(std::string_view quality) const {
        const int64_t* seconds = RemoteConfig().timeToSkipPerLootboxQuality.Find(quality);
        return seconds ? int(std::ceil(float(*seconds) / 60)) : 0;
    }
};

}  // namespace Stratolance
