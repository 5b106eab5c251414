/*
 * Maps the configuration of products, limits and purchase bonuses to its JSON fields, and decides
 * whether a new player's first purchase bonus is still running. PurchasableItems is the root, and
 * its Describe reaches the other types through their own.
 */
#include "data/economy/PurchasableData.h"

#include "data/Services.h"
#include "data/economy/OnePrice.h"

namespace Stratolance {

void RewardOnFirstPurchase::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("Reward", reward)("Duration", duration);
    fields("ReminderDisplayTimes", reminderDisplayTimes)("ReminderDisplayAfterSessions", reminderDisplayAfterSessions);
}

bool RewardOnFirstPurchase::IsValid(Engine::DateTime playerCreatedAt) const {
    // The end is exclusive: with a duration of 86400 the bonus is gone exactly 24 hours after the
    // account's creation. This checks only the time, so callers must look at enabled themselves.
    return playerCreatedAt.AddSeconds(double(duration)) > Services::UtcNow();
}

void MultiplyFirstCurrencyPackPurchase::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("Multiplier", multiplier);
    fields("CheckFirstPurchasePerTypeOfCurrency", checkFirstPurchasePerTypeOfCurrency);
}

void PurchasableItems::Describe(Engine::Fields& fields) {
    fields("DirectPurchases", directPurchases)("Limits", limits);
    fields("MultiplyFirstCurrencyPackPurchase", multiplyFirstCurrencyPackPurchase);
    fields("RewardOnFirstPurchase", rewardOnFirstPurchase);
}

void Product::Describe(Engine::Fields& fields) {
    // Reading the price through OnePrice makes strict reading fail if both Soft and Hard are set.
    fields("Id", id)("Reward", reward).As<OnePrice>("Price", price);
}
void Limits::Describe(Engine::Fields& fields) {
    fields("Consumables", consumables);
}

}  // namespace Stratolance
