/*
 * Starts the free trial in the local cache first and then asks the server for it; the activation
 * reaches analytics only when the request succeeds.
 */
#include "metagame/player/MetagameDivAduzRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/DivAduzData.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"

namespace Stratolance {

void MetagameDivAduzRequestor::ActivateFreeTrial(OnSuccess<> success, OnFailure failure) {
    const DivAduzFreeTrialConfig& trial = configs.DivAduz().FreeTrial();
    if (!trial.enabled || !caches.player->CanActivateDivAduzFreeTrial()) {
        return Fail(failure, MetagameClientErrors::BadRequest);
    }
    // Sets the end of the pass at once, so CanActivateDivAduzFreeTrial already refuses a second
    // call while the request is running.
    caches.player->AddDivAduzPassTime(trial.duration);
    auto activated = [success, duration = trial.duration] {
        AnalyticsManager::DivAduzFreeTrialActivation(duration);
        success();
    };
    Request("metagame.divAduzHandler.activateFreeTrial", protos::Response(), activated, std::move(failure));
}

}  // namespace Stratolance
