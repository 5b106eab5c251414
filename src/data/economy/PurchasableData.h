#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/economy/Price.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// Something sold for the game's own currencies.
struct Product {
    std::string id;
    Stratolance::Reward reward;
    Stratolance::Price price;

    void Describe(Engine::Fields& fields);
};

struct Limits {
    /// How many a player may own of a kind of consumable, such as "Missile". Other kinds have no limit.
    Engine::OrderedMap<std::string, int> consumables;

    void Describe(Engine::Fields& fields);
};

/// The bonus that new players get with their first purchase.
struct RewardOnFirstPurchase {
    bool enabled = false;
    Stratolance::Reward reward;
    /// Seconds from the making of the account.
    int64_t duration = 0;
    int reminderDisplayTimes = 0;
    int reminderDisplayAfterSessions = 0;

    void Describe(Engine::Fields& fields);
    bool IsValid(Engine::DateTime playerCreatedAt) const;
};

/// The bonus on the first pack of currency.
struct MultiplyFirstCurrencyPackPurchase {
    bool enabled = false;
    double multiplier = 0;
    /// Whether the first soft and the first hard pack count apart.
    bool checkFirstPurchasePerTypeOfCurrency = false;

    void Describe(Engine::Fields& fields);
};

struct PurchasableItems {
    /// By product id.
    Engine::OrderedMap<std::string, Product> directPurchases;
    Stratolance::Limits limits;
    Stratolance::MultiplyFirstCurrencyPackPurchase multiplyFirstCurrencyPackPurchase;
    Stratolance::RewardOnFirstPurchase rewardOnFirstPurchase;

    void Describe(Engine::Fields& fields);
};

/// What the game sells for its own currencies.
class PurchasableData : public RemoteConfigurableData<PurchasableItems> {
public:
    const Engine::OrderedMap<std::string, Product>& DirectPurchases() const { return RemoteConfig().directPurchases; }
    const Stratolance::Limits& Limits() const { return RemoteConfig().limits; }
    const Stratolance::RewardOnFirstPurchase& RewardOnFirstPurchase() const {
        return RemoteConfig().rewardOnFirstPurchase;
    }
    const Stratolance::MultiplyFirstCurrencyPackPurchase& MultiplyFirstCurrencyPackPurchase() const {
        return RemoteConfig().multiplyFirstCurrencyPackPurchase;
    }
    /// Null for an unknown id.
    const Product* GetProductById(std::string_view id) const { return DirectPurchases().Find(id); }
};

}  // namespace Stratolance
