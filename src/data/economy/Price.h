#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Kinds of currencies in prices.
struct CurrencyType {
    static constexpr const char* Hard = "hard";
    static constexpr const char* HARD_TEXT_COLOR = "#67D3FF";
    static constexpr const char* Soft = "soft";
    static constexpr const char* SOFT_TEXT_COLOR = "#EBC732";
    /// Any other currency. Its id is in GenericCurrencyCost.
    static constexpr const char* Generic = "generic";
};

struct Currency {
    std::string type;
};

/// Rounds a calculated price or time up to a whole number. Rounding errors of the calculation count: 10 coins minus
/// 70 % are 4, because the result is slightly above 3. Game and server must calculate alike.
int64_t RoundUp(double amount);

/// Price of a product. Only one of hard and soft is used, and the other is 0.
struct Price {
    int64_t hard = 0, soft = 0;
    /// Factor by which the price grows with each tier of the player. 0 if it doesn't grow.
    double tierMultiplier = 0;

    void Describe(Engine::Fields& fields);
    int64_t Value(int tier) const;
    Stratolance::Currency Currency() const { return {hard > 0 ? CurrencyType::Hard : CurrencyType::Soft}; }
};

/// A price in shards or another currency with an id. Ignored if the cost is below 1.
struct GenericCurrencyCost {
    std::string currencyId;
    int64_t cost = 0;
    /// Empty if the currency has no icon.
    std::string currencyIconName;

    void Describe(Engine::Fields& fields);
};

/// Price and delivery time of an aircraft, an upgrade, a decal, a paint job or an enhancement.
struct PurchaseInfo {
    int64_t soft = 0, hard = 0;
    /// Delivery time in seconds.
    int64_t deliverTime = 0;
    std::string selector;
    double tierMultiplier = 0;
    /// Used instead of soft and hard if set.
    std::optional<Stratolance::GenericCurrencyCost> genericCurrencyCost;

    PurchaseInfo() = default;
    /// Calculates the price for a player's tier.
    PurchaseInfo(const Price& price, int tier);

    void Describe(Engine::Fields& fields);

    /// Null if the price is in hard or soft currency.
    const Stratolance::GenericCurrencyCost* HasGenericCurrencyCost() const {
        return genericCurrencyCost && genericCurrencyCost->cost >= 1 ? &*genericCurrencyCost : nullptr;
    }
    /// Returns the price for players of the first tier.
    int64_t Cost() const;
    int64_t Value(int tier) const;
    std::string Type() const;
    /// Returns the name of the currency's icon in texts.
    std::string RichTextIconName() const;

    /// Returns a copy with a lower price and a shorter delivery time. The parameters are fractions, such as 0.2 for 20
    /// % less. Event and club both shorten the time. Doesn't change a price in a generic currency.
    PurchaseInfo Discounted(double costDiscount, double timeReduction, double clubTimeReduction) const;
};

}  // namespace Stratolance
