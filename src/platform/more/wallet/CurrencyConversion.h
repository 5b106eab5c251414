#pragma once

#include <optional>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform {

/// As the wallet service defines it; the way back costs as much.
struct WalletConversionDefinition {
    std::string From, To;
    /// How many units one unit buys.
    float Ratio = 0;
    void Describe(Engine::Fields& fields) { fields("from", From)("to", To)("ratio", Ratio); }
};

struct CurrencyConversionRate {
    std::string SourceCurrency, DestinationCurrency;
    /// One unit of the source buys so many of the destination.
    float Ratio = 0;
    /// Of the defined rate when this one is the way back, whose own ratio is rounded; else 0.
    float DefinedRatio = 0;
};

/// All conversions, there and back. Currency types are compared exactly.
class CurrencyConversionChart {
public:
    CurrencyConversionChart() = default;
    /// Leaves out what would make a conversion free.
    explicit CurrencyConversionChart(const std::vector<WalletConversionDefinition>& definitions);

    /// By source, in the order of the definitions.
    const Engine::OrderedMap<std::string, std::vector<CurrencyConversionRate>>& Rates() const { return rates; }
    /// What so much of a currency costs in another one, rounded up; none when they can't be converted. It is never less
    /// than the way back would bring. Throws InvalidCurrencyAmountException for less than nothing.
    std::optional<int64_t> GetPriceForAmount(const std::string& source, const std::string& destination,
                                             int64_t amount) const;

private:
    Engine::OrderedMap<std::string, std::vector<CurrencyConversionRate>> rates;
};

}  // namespace Harrowen::Platform
