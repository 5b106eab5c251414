/*
 * Fetches the player's item counts and sends test changes to them, with both functions working on
 * the same cached inventory. GetConsumables copies the inventory before it asks and accepts the
 * reply only if the cache still equals that copy, otherwise it asks again.
 */
#include "metagame/consumables/MetagameConsumableRequestor.h"

#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "protocol/economy/get_consumables.pb.h"
#include "protocol/economy/increment_consumable.pb.h"

namespace Stratolance {

void MetagameConsumableRequestor::GetConsumables(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this, before = caches.consumables->Inventory()](const protos::GetConsumablesResponse& reply) {
        // The server may not have known yet what the player has used or received in the meantime.
        if (caches.consumables->Inventory() != before) return GetConsumables(success, failure);
        caches.consumables->UpdateCache(reply.consumables());
        success();
    };
    Request<protos::GetConsumablesResponse>("metagame.consumableHandler.getConsumables", nullptr, received, failure);
}

void MetagameConsumableRequestor::ChangeConsumablesAmount(const std::string& itemId, int amount, OnSuccess<> success,
                                                          OnFailure failure) {
    // The cache changes before the request is sent, so a GetConsumables reply that was already
    // under way is discarded if this alters the inventory.
    caches.consumables->Add(itemId, amount);
    protos::IncrementConsumableArgs args;
    args.mutable_consumable()->set_item_id(itemId);
    args.mutable_consumable()->set_amount(amount);
    Request("metagame.consumableCheatsHandler.incrementConsumable", args, std::move(success), std::move(failure));
}

}  // namespace Stratolance
