#pragma once

#include <cmath>

#include "data/RemoteConfigurableData.h"
#include "engine/base/Describe.h"

namespace Stratolance {

/// Limits and reward of the videos at one placement.
struct AdsLimit {
    bool enabled = false;
    int watchedAdsLimit = 0;
    /// Minutes after which the number of watched videos is reset.
    int timeToResetCountInMinutes = 1440;
    /// Amount of hard currency or energy for a video, depending on the placement.
    int rewardCount = 0;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("WatchedAdsLimit", watchedAdsLimit);
        fields("TimeToResetCountInMinutes", timeToResetCountInMinutes)("RewardCount", rewardCount);
    }
};

struct AdsConfig {
    /// Id that the provider of the videos has given to the game. If empty, VideoAdsSettings::defaultAppKey is used.
    std::string appKey;
    bool enabled = false, enableDebugLog = false, shouldInitializeAdQuality = false, shouldTrackNetworkState = false;
    /// Seconds by which a video shortens the opening of a lootbox, by quality.
    Engine::OrderedMap<std::string, int64_t> timeToSkipPerLootboxQuality;
    /// Limits by placement.
    Engine::OrderedMap<std::string, AdsLimit> adsLimits;

    void Describe(Engine::Fields& fields) {
        fields("AppKey", appKey)("Enabled", enabled)("EnableDebugLog", enableDebugLog);
        fields("ShouldInitializeAdQuality", shouldInitializeAdQuality);
        fields("ShouldTrackNetworkState", shouldTrackNetworkState);
        fields("TimeToSkipPerLootboxQuality", timeToSkipPerLootboxQuality)("AdsLimits", adsLimits);
    }
};

/// Configuration of the videos that players can watch for a reward.
class AdsData : public RemoteConfigurableData<AdsConfig> {
public:
    const AdsConfig& Config() const { return RemoteConfig(); }
    /// Returns disabled limits if the placement is unknown.
    AdsLimit GetAdsLimitByPlacement(std::string_view name) const {
        const AdsLimit* limit = RemoteConfig().adsLimits.Find(name);
        return limit ? *limit : AdsLimit();
    }
    /// Returns the minutes that a video skips, rounded up. Returns 0 if videos don't shorten this quality.
    int GetMinutesToSkipByLootboxQuality(std::string_view quality) const {
        const int64_t* seconds = RemoteConfig().timeToSkipPerLootboxQuality.Find(quality);
        return seconds ? int(std::ceil(float(*seconds) / 60)) : 0;
    }
};

}  // namespace Stratolance
