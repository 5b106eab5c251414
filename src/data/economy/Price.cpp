/*
 * Computes what a player pays and how long a delivery takes. A Price from the configuration
 * becomes a PurchaseInfo for one tier, and Discounted then derives a cheaper copy from that. A
 * generic currency cost of at least 1 takes precedence over soft and hard in PurchaseInfo's
 * getters. Calculated amounts all pass through RoundUp.
 */
#include "data/economy/Price.h"

#include <algorithm>
#include <cmath>

namespace Stratolance {
namespace {

// Tier 1 pays the base, because the exponent is tier - 1. With base 100 and multiplier 1.5, tier 3
// pays 1.5 * 1.5 * 100 = 225. A multiplier of 0 means a fixed price and must bypass the power,
// which would give 0 from tier 2 on.
int64_t ValueAtTier(int64_t base, double tierMultiplier, int tier) {
    return tierMultiplier == 0 ? base : RoundUp(std::pow(tierMultiplier, tier - 1) * double(base));
}

}  // namespace

int64_t RoundUp(double value) {
    // Converting a double outside the range of int64_t with a plain cast would be undefined
    // behaviour, hence Saturate.
    return Engine::Saturate<int64_t>(std::ceil(value));
}

void Price::Describe(Engine::Fields& fields) {
    fields("Hard", hard)("Soft", soft)("TierMultiplier", tierMultiplier);
}

int64_t Price::Value(int tier) const {
    return ValueAtTier(std::max(hard, soft), tierMultiplier, tier);
}

void GenericCurrencyCost::Describe(Engine::Fields& fields) {
    fields("CurrencyId", currencyId)("Cost", cost)("CurrencyIconName", currencyIconName);
}

// Value takes the larger of the two amounts, so this relies on the other one being 0. The tier is
// already included in the result: tierMultiplier stays 0, and a later call of Value(tier) doesn't
// raise the price again.
PurchaseInfo::PurchaseInfo(const Price& price, int tier)
    : soft(price.soft >= 1 ? price.Value(tier) : 0), hard(price.hard >= 1 ? price.Value(tier) : 0) {}

void PurchaseInfo::Describe(Engine::Fields& fields) {
    fields("Soft", soft)("Hard", hard)("DeliverTime", deliverTime)("Selector", selector);
    fields("TierMultiplier", tierMultiplier)("GenericCurrencyCost", genericCurrencyCost);
}

int64_t PurchaseInfo::Cost() const {
    auto generic = HasGenericCurrencyCost();
    return generic ? generic->cost : std::max(soft, hard);
}

int64_t PurchaseInfo::Value(int tier) const {
    auto generic = HasGenericCurrencyCost();
    // The tier doesn't affect a generic cost.
    return generic ? generic->cost : ValueAtTier(std::max(hard, soft), tierMultiplier, tier);
}

std::string PurchaseInfo::Type() const {
    if (HasGenericCurrencyCost()) return CurrencyType::Generic;
    // A price of 0 in both currencies counts as hard.
    return soft < 1 ? CurrencyType::Hard : CurrencyType::Soft;
}

std::string PurchaseInfo::RichTextIconName() const {
    auto generic = HasGenericCurrencyCost();
    return generic ? generic->currencyIconName : Type();
}

PurchaseInfo PurchaseInfo::Discounted(double costDiscount, double timeReduction, double clubTimeReduction) const {
    PurchaseInfo result = *this;
    result.hard = RoundUp(double(hard) * (1 - costDiscount));
    result.soft = RoundUp(double(soft) * (1 - costDiscount));
    // The two reductions are added, not applied one after the other: 1000 seconds with 0.25 and
    // 0.5 become 250. Together they can exceed 1, and the lower bound of 0 prevents a negative
    // time.
    result.deliverTime = RoundUp(double(deliverTime) * std::max(0.0, 1 - timeReduction - clubTimeReduction));
    return result;
}

}  // namespace Stratolance
