#pragma once

#include "data/RemoteConfigurableData.h"
#include "data/economy/Price.h"
#include "data/economy/Reward.h"

namespace Stratolance {

/// A product that is sold for the game's own currencies.
struct Product {
    std::string id;
    Stratolance::Reward reward;
    Stratolance::Price price;

    void Describe(Engine::Fields& fields);
};

struct Limits {
    /// Maximum number of consumables that a player can own, by type, such as "Missile". Other types have no limit.
    Engine::OrderedMap<std::string, int> consumables;

    void Describe(Engine::Fields& fields);
};

/// Bonus that new players get with their first purchase.
struct RewardOnFirstPurchase {
    bool enabled = false;
    Stratolance::Reward reward;
    /// Number of seconds after the creation of the account in which the bonus is available.
    int64_t duration = 0;
    int reminderDisplayTimes = 0;
    int reminderDisplayAfterSessions = 0;

    void Describe(Engine::Fields& fields);
    bool IsValid(Engine::DateTime playerCreatedAt) const;
};

/// Bonus on the first pack of currency that a player buys.
struct MultiplyFirstCurrencyPackPurchase {
    bool enabled = false;
    double multiplier = 0;
    /// Whether the player gets the bonus once for soft and once for hard currency.
    bool checkFirstPurchasePerTypeOfCurrency = false;

    void Describe(Engine::Fields& fields);
};

struct PurchasableItems {
    /// Products by id.
    Engine::OrderedMap<std::string, Product> directPurchases;
    Stratolance::Limits limits;
    Stratolance::MultiplyFirstCurrencyPackPurchase multiplyFirstCurrencyPackPurchase;
    Stratolance::RewardOnFirstPurchase rewardOnFirstPurchase;

    void Describe(Engine::Fields& fields);
};

/// Products that the game sells for its own currencies.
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
    /// Null if the id is unknown.
    const Product* GetProductById(std::string_view id) const { return DirectPurchases().Find(id); }
};

}  // namespace Stratolance
