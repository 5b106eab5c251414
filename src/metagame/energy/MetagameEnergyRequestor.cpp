/*
 * Changes the player's energy in the local cache first and then sends the matching request, so the
 * new charges can be read before the server has answered. BuyRefill also takes the price from the
 * player's balance, and reports the purchase to analytics once the request succeeds. The methods
 * for testing share Cheat, which sends them to a handler of their own.
 */
#include "metagame/energy/MetagameEnergyRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/EnergyData.h"
#include "data/economy/PurchasableData.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/ads_placement.pb.h"

namespace Stratolance {

void MetagameEnergyRequestor::BuyRefill(OnSuccess<> success, OnFailure failure) {
    const Product* refill = configs.Purchasables().GetProductById(configs.Energy().RefillPurchaseId());
    // A refill that isn't among the purchasables gives the same error as too low a balance. In
    // both cases nothing has been changed or sent yet.
    if (!refill || !caches.player->CanPurchase(*refill)) return Fail(failure, MetagameClientErrors::NotEnoughCurrency);
    // The price depends on the player's tier, so it is worked out at the moment of purchase.
    const PurchaseInfo price(refill->price, caches.player->Tier());
    caches.player->AddSoftCurrency(-price.soft, "energyRefill");
    caches.player->AddHardCurrency(-price.hard, "energyRefill");
    // Must be read before Refill, which changes the count. The callback keeps this copy because
    // the cache no longer has the old value when the answer arrives.
    int chargesBefore = caches.energy->Charges();
    caches.energy->Refill();
    Request(
        "metagame.energyHandler.buyRefill", protos::Response(),
        [chargesBefore, success] {
            AnalyticsManager::PurchasedEnergyRefill(chargesBefore);
            success();
        },
        std::move(failure));
}

void MetagameEnergyRequestor::IncreaseEnergyWithAds(int amount, const std::string& placement, OnSuccess<> success,
                                                    OnFailure failure) {
    // The amount changes only the local cache. The request carries the placement alone.
    caches.energy->Recharge(amount, false);
    protos::AdsPlacementArgs args;
    args.set_placement(placement);
    Request("metagame.energyHandler.increaseEnergyWithAds", args, std::move(success), std::move(failure));
}

// Doesn't touch the cache, so each caller changes it first. The method is appended as it is:
// "refill" becomes "metagame.energyCheatsHandler.refill".
void MetagameEnergyRequestor::Cheat(const std::string& method, OnSuccess<> success, OnFailure failure) {
    Request("metagame.energyCheatsHandler." + method, protos::Response(), std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::Refill(OnSuccess<> success, OnFailure failure) {
    caches.energy->Refill();
    Cheat("refill", std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::Empty(OnSuccess<> success, OnFailure failure) {
    // Consumes exactly what the cache holds, for example 3 if there are 3 charges.
    caches.energy->Consume(caches.energy->Charges());
    Cheat("empty", std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::Increase(OnSuccess<> success, OnFailure failure) {
    caches.energy->Recharge(1, true);
    Cheat("increaseEnergy", std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::Decrease(OnSuccess<> success, OnFailure failure) {
    caches.energy->Consume(1);
    Cheat("decreaseEnergy", std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::AddUnlimitedEnergy5Min(OnSuccess<> success, OnFailure failure) {
    // The duration is given twice, here and in the method's name below, so change both together.
    // The same goes for the next two methods.
    caches.energy->UpdateUnlimitedEnergy(Engine::TimeSpan::FromMinutes(5));
    Cheat("addUnlimitedEnergy5Minutes", std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::AddUnlimitedEnergy1h(OnSuccess<> success, OnFailure failure) {
    caches.energy->UpdateUnlimitedEnergy(Engine::TimeSpan::FromHours(1));
    Cheat("addUnlimitedEnergy1Hour", std::move(success), std::move(failure));
}
void MetagameEnergyRequestor::AddUnlimitedEnergy4h(OnSuccess<> success, OnFailure failure) {
    caches.energy->UpdateUnlimitedEnergy(Engine::TimeSpan::FromHours(4));
    Cheat("addUnlimitedEnergy4Hours", std::move(success), std::move(failure));
}

}  // namespace Stratolance
