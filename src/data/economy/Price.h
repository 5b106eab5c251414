#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Describe.h"

namespace Stratolance {

/// The kinds of money that a price may ask for.
struct CurrencyType {
    static constexpr const char* Hard = "hard";
    static constexpr const char* HARD_TEXT_COLOR = "#67D3FF";
    static constexpr const char* Soft = "soft";
    static constexpr const char* SOFT_TEXT_COLOR = "#EBC732";
    /// Any other currency of the player's, named by its id.
    static constexpr const char* Generic = "generic";
};

struct Currency {
    std::string type;
};

/// Whole coins, gems or seconds for a calculated amount: never less, but noise in the last digits costs nothing, so
/// that 10 coins less 70 % are 3.
int64_t RoundUp(double amount);

/// What a product costs. One of the two amounts is 0.
struct Price {
    int64_t hard = 0, soft = 0;
    /// The price grows by it with each of the player's tiers; 0 means it doesn't.
    double tierMultiplier = 0;

    void Describe(Engine::Fields& fields);
    int64_t Value(int tier) const;
    Stratolance::Currency Currency() const { return {hard > 0 ? CurrencyType::Hard : CurrencyType::Soft}; }
};

/// A price in shards or another currency with an id. It counts only when it is 1 or more.
struct GenericCurrencyCost {
    std::string currencyId;
    int64_t cost = 0;
    /// Empty for none.
    std::string currencyIconName;

    void Describe(Engine::Fields& fields);
};

/// What an aircraft, an upgrade, a decal, a paint job or an enhancement costs, and how long its delivery takes.
struct PurchaseInfo {
    int64_t soft = 0, hard = 0;
    /// Seconds.
    int64_t deliverTime = 0;
    std::string selector;
    double tierMultiplier = 0;
    /// Goes before the other amounts.
    std::optional<Stratolance::GenericCurrencyCost> genericCurrencyCost;

    PurchaseInfo() = default;
    /// The price at that tier.
    PurchaseInfo(const Price& price, int tier);

    void Describe(Engine::Fields& fields);

    /// Null when the price is in hard or soft currency.
    const Stratolance::GenericCurrencyCost* HasGenericCurrencyCost() const {
        return genericCurrencyCost && genericCurrencyCost->cost >= 1 ? &*genericCurrencyCost : nullptr;
    }
    /// At the first tier.
    int64_t Cost() const;
    int64_t Value(int tier) const;
    std::string Type() const;
    /// What stands for the currency in texts.
    std::string RichTextIconName() const;

    /// With fractions taken off the hard and soft amounts and the delivery time.
    PurchaseInfo Discounted(double costDiscount, double timeReduction) const;
};

}  // namespace Stratolance
