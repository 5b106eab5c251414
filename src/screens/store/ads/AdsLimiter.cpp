/*
 * Keeps a local copy of the server's count of watched videos for each placement and answers
 * whether one more may be watched. RequestWatchedAds fills the copy, IncrementWatchedAds raises
 * it, and Update starts a placement's count again when its window ends. Until the answer arrives
 * adsLimitInfos is empty, so watching is refused and increments are dropped.
 */
#include "screens/store/ads/AdsLimiter.h"

#include "data/RemoteConfigCollection.h"
#include "data/store/AdsData.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

void AdsLimiter::RequestWatchedAds() {
    if (adsLimitInfos || !configs.AdsData().Config().enabled) return;
    requestor.GetWatchedAdsData([this, self = Engine::Ref(this)](const MetagameAdsRequestor::WatchedAds& watched) {
        // The answer may come after the limiter is gone, so self is checked before the member is
        // written.
        if (self) adsLimitInfos = watched;
    });
}

void AdsLimiter::CountAnew() {
    if (!adsLimitInfos) return;
    adsLimitInfos.reset();
    RequestWatchedAds();
}

bool AdsLimiter::IsPossibleToWatchAds(const std::string& placementName) const {
    const AdsLimitInfo* info = adsLimitInfos ? adsLimitInfos->Find(placementName) : nullptr;
    return info && info->watchedAds < configs.AdsData().GetAdsLimitByPlacement(placementName).watchedAdsLimit;
}

void AdsLimiter::IncrementWatchedAds(const std::string& placementName) {
    AdsLimitInfo* info = adsLimitInfos ? adsLimitInfos->Find(placementName) : nullptr;
    if (!info) return;
    // The window starts with the first video counted in it; later videos don't extend it.
    if (info->watchedAds++ == 0) info->expirationTime = EndOfWindow(placementName);
}

void AdsLimiter::Update() {
    if (!adsLimitInfos) return;
    for (auto& [name, info] : *adsLimitInfos) {
        if (info.expirationTime < AppDateTime::UtcNow()) info = {0, EndOfWindow(name)};
    }
}

Engine::DateTime AdsLimiter::EndOfWindow(const std::string& placementName) const {
    constexpr int SafetyDelay = 2;  // minutes, so that the server has reset its count as well
    const int window = configs.AdsData().GetAdsLimitByPlacement(placementName).timeToResetCountInMinutes;
    // A window of 60 minutes ends after 60 * (60 + 2) = 3720 seconds.
    return AppDateTime::UtcNow().AddSeconds(60.0 * (window + SafetyDelay));
}

}  // namespace Stratolance
