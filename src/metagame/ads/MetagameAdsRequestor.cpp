/*
 * Asks the server for the watched ads and turns the reply into a map by placement, with each
 * expiry converted from Unix seconds.
 */
#include "metagame/ads/MetagameAdsRequestor.h"

#include "protocol/account_match/base.pb.h"
#include "protocol/economy/get_watched_ads.pb.h"

namespace Stratolance {

void MetagameAdsRequestor::GetWatchedAdsData(OnSuccess<WatchedAds> success, OnFailure failure) {
    auto received = [success](const protos::AdsWatchedResponse& reply) {
        WatchedAds ads;
        for (auto& placement : reply.ads_limit_info()) {
            ads[placement.key()] = {placement.value().ads_count(),
                                    Engine::DateTime::FromUnixSeconds(placement.value().expiration_time())};
        }
        success(ads);
    };
    // The request carries an empty message. Only a reply passes through received; the failure
    // callback is handed on unchanged.
    Request<protos::AdsWatchedResponse>("metagame.adsHandler.getWatchedAdsData", protos::Response(), received,
                                        std::move(failure));
}

}  // namespace Stratolance
