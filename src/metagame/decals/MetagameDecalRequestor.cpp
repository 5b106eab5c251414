/*
 * Puts decals on the selected aircraft and takes them off, changing the local caches first and
 * then telling the server. Selecting runs its checks before it changes anything, so a call that
 * fails one leaves the caches as they were and sends no request. The inventory, the player's perks
 * and the arms race score matter only when a new decal is taken from stock.
 */
#include "metagame/decals/MetagameDecalRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/select_decal.pb.h"

namespace Stratolance {

void MetagameDecalRequestor::SelectDecal(const std::string& decalId, OnSuccess<> success, OnFailure failure) {
    const DecalConfig* config = configs.Decals().GetById(decalId);
    if (!config) return Fail(failure, MetagameClientErrors::InvalidProduct);
    const MetagameDecal* inUse = caches.decals->GetDecalById(decalId);
    // Kept as a bool because AddDecal below changes the list that inUse points into. An expired
    // decal can stay in that list until the next tick, so finding one isn't enough.
    bool fromInventory = !inUse || inUse->IsExpired();
    if (fromInventory && caches.consumables->GetAmount(decalId) < 1) {
        return Fail(failure, "Not enough stock in inventory");
    }
    const std::string& aircraftId = caches.aircrafts->SelectedAircraftId();
    if (!caches.decals->AircraftHaveEmptyDecalSlot(aircraftId)) return Fail(failure, MetagameClientErrors::BadRequest);

    int64_t configured = config->effectTime, seconds = configured;
    {
        auto transaction = caches.decals->StartTransaction();
        if (fromInventory) {
            seconds = ApplyExtensions(caches.player->Perks(), configured);
            caches.consumables->Consume({{decalId, 1}});
            caches.decals->AddDecal({decalId, aircraftId, seconds});
            // The integer division counts whole hours: 3600 configured seconds with a multiplier
            // of 1.5 give 5400 seconds, which score 1.
            caches.armsRace->AddInnerScoreInCache("equip_decal", seconds / 3600);
        }
        // The free slot was checked above, and a decal that was just added isn't selected yet, so
        // it doesn't take up that slot itself.
        caches.decals->SelectDecal(decalId, aircraftId);
    }
    protos::SelectDecalArgs args;
    args.set_decal_id(decalId);
    Request(
        "metagame.decalHandler.selectDecal", args,
        [=] {
            // Both durations are reported. They are equal if a decal was reused, because perks are
            // applied only to a new one.
            AnalyticsManager::DecalEquipped(decalId, configured, seconds);
            success();
        },
        std::move(failure));
}

void MetagameDecalRequestor::UnselectDecal(const std::string& decalId, OnSuccess<> success, OnFailure failure) {
    caches.decals->UnselectDecal(decalId);
    protos::SelectDecalArgs args;
    args.set_decal_id(decalId);
    Request("metagame.decalHandler.deselectDecal", args, std::move(success), std::move(failure));
}

void MetagameDecalRequestor::UnlockAll(OnSuccess<> success, OnFailure failure) {
    Request("metagame.decalCheatsHandler.unlockAllDecals", nullptr, std::move(success), std::move(failure));
}

}  // namespace Stratolance
