#pragma once

#include <optional>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform {

/// A conversion that the wallet service defines. The reverse conversion has the inverse ratio.
struct WalletConversionDefinition {
    std::string From, To;
    /// Number of units of To for one unit of From.
    float Ratio = 0;
    void Describe(Engine::Fields& fields) { fields("from", From)("to", To)("ratio", Ratio); }
};

struct CurrencyConversionRate {
    std::string SourceCurrency, DestinationCurrency;
    /// Number of destination units for one source unit.
    float Ratio = 0;
    /// For a reverse conversion, the ratio of the original one; otherwise 0. Corrects prices, because the Ratio of a
    /// reverse conversion is rounded.
    float DefinedRatio = 0;
};

/// All possible conversions, including the reverse ones. Currency types are case-sensitive.
class CurrencyConversionChart {
public:
    CurrencyConversionChart() = default;
    /// Skips definitions with invalid ratios, which would make conversions free.
    explicit CurrencyConversionChart(const std::vector<WalletConversionDefinition>& definitions);

    /// Rates by source currency, in the order of the definitions.
    const Engine::OrderedMap<std::string, std::vector<CurrencyConversionRate>>& Rates() const { return rates; }
    /// Returns how much of the source currency the amount costs, rounded up. Null if the currencies can't be converted.
    /// Converting there and back never gains anything. Throws InvalidCurrencyAmountException if the amount is negative.
    std::optional<int64_t> GetPriceForAmount(const std::string& source, const std::string& destination,
                                             int64_t amount) const;

private:
    Engine::OrderedMap<std::string, std::vector<CurrencyConversionRate>> rates;
};

}  // namespace Harrowen::Platform
