/*
 * Claims a delivered aircraft upgrade. The new level appears in the aircraft cache at once, and a
 * refusal by the server puts the old level back. The pending delivery is removed only after
 * success, so it is still there after a refusal.
 */
#include "metagame/deliveries/MetagameDeliveryRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/aircraft/OwnedAircraftUpgrade.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/purchases/Discounts.h"
#include "protocol/economy/claim_aircraft_upgrade.pb.h"

namespace Stratolance {

void MetagameDeliveryRequestor::ClaimAircraftUpgrade(const std::string& upgradeId, OnSuccess<> success,
                                                     OnFailure failure) {
    auto upgrade = OwnedAircraftUpgrade::FromId(upgradeId, configs.Aircrafts(), *caches.aircrafts);
    if (!upgrade) return Fail(failure, MetagameClientErrors::InvalidProduct);
    // Holds its own copy of the upgrade's info, because the refusal callback uses it when this
    // function's locals may be gone.
    auto setLevel = [this, info = upgrade->info](int level) {
        caches.aircrafts->UpdateAircraftUpgradePart(info.aircraftId, info.aircraftPart, level);
    };
    setLevel(upgrade->info.level);

    // Read before the request is sent, so that analytics gets the state at the time of the claim,
    // not of the answer.
    bool jetRush = IsJetRushActive(configs, *caches.player);
    auto claimed = [=, this, part = upgrade->ForAnalytics()](const protos::ClaimAircraftUpgradeResponse&) {
        int64_t secondsSinceStart = 0;
        // createdAt must be read before the removal, which invalidates the pointer. SkipTime moves
        // createdAt back, so skipped time counts too: 100 seconds of waiting plus 60 skipped are
        // reported as 160. Without a delivery, 0 is reported.
        if (const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(upgradeId)) {
            secondsSinceStart = int64_t((AppDateTime::UtcNow() - delivery->createdAt).TotalSeconds());
            caches.pendingDeliveries->RemovePendingDelivery(upgradeId);
        }
        AnalyticsManager::ClaimedAircraftUpgrade(part, secondsSinceStart, jetRush);
        success();
    };
    auto refused = [=, level = upgrade->currentLevel](const MetagameError& error) {
        setLevel(level);
        failure(error);
    };
    protos::ClaimAircraftUpgradeArgs args;
    args.set_upgrade_id(upgradeId);
    Request<protos::ClaimAircraftUpgradeResponse>("metagame.deliveryHandler.claimAircraftUpgrade", args, claimed,
                                                  refused);
}

}  // namespace Stratolance
