/*
 * Writes a reward into the player's caches, one kind of content after the other, and sends no
 * request itself. Callers such as the store and the free item requestor build a `Reward` and pass
 * it to `ApplyReward`. Aircraft take a separate path, because they also affect the store's offers
 * and the player's tier.
 */
#include "metagame/rewards/MetagameRewardApplier.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/Reward.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"

namespace Stratolance {

void MetagameRewardApplier::ApplyReward(const Reward& reward, std::string_view reason) {
    {
        // The inner block ends this transaction after the three currency changes. Without it, the
        // transaction would still be open when `ApplyAircrafts` starts another one on the same
        // cache.
        auto transaction = caches.player->StartTransaction();
        caches.player->AddHardCurrency(reward.currency.hard, reason);
        caches.player->AddSoftCurrency(reward.currency.soft, reason);
        caches.player->AddCurrencies(reward.currency.newCurrencies, reason);
    }
    if (!reward.consumables.empty()) {
        auto transaction = caches.consumables->StartTransaction();
        for (const RewardConsumable& one : reward.consumables) caches.consumables->Add(one.itemId, one.amount);
    }
    if (!reward.aircrafts.empty()) ApplyAircrafts(reward);
    if (!reward.paintJobs.empty()) {
        auto transaction = caches.paintJobs->StartTransaction();
        for (const RewardPaintJob& one : reward.paintJobs) caches.paintJobs->Add(*one.paintJob);
    }
    // The time is in seconds. Zero means that the reward contains no pass.
    if (reward.divAduzPass != 0) caches.player->AddDivAduzPassTime(reward.divAduzPass);
    if (reward.energyRefill) caches.energy->Refill();
}

void MetagameRewardApplier::ApplyAircrafts(const Reward& reward) {
    caches.purchasableItems->Invalidate();  // offers that include these aircraft are withdrawn
    auto playerTransaction = caches.player->StartTransaction();
    auto aircraftTransaction = caches.aircrafts->StartTransaction();
    for (const RewardAircraft& one : reward.aircrafts) {
        caches.aircrafts->AddOwnedAircraft(*one.aircraft);
        // An aircraft that is missing from the configuration is still added to the player's
        // aircraft, but leaves the tier as it is.
        if (const Aircraft* entry = configs.Aircrafts().GetAircraftById(one.aircraftId)) {
            caches.player->UpdateTier(entry->tier);
        }
    }
}

}  // namespace Stratolance
