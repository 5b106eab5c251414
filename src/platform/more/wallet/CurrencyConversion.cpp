#include "platform/more/wallet/CurrencyConversion.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/more/wallet/WalletCache.h"

namespace Harrowen::Platform {
namespace {

bool IsUsableRatio(float ratio) {
    return ratio > 0 && std::isfinite(ratio);
}

/// Returns the lowest price at which converting there and back gains nothing. ratioBack is the ratio of the reverse
/// conversion, whose prices are rounded up, too.
long double LeastPrice(long double units, float ratioBack) {
    return units > 0 ? std::max(std::floor(units * ratioBack), std::floor((units - 1) * ratioBack) + 1) : 0;
}

}  // namespace

CurrencyConversionChart::CurrencyConversionChart(const std::vector<WalletConversionDefinition>& definitions) {
    for (const auto& [from, to, ratio] : definitions) {
        const float inverse = 1 / ratio;
        if (from == to) rates[from];  // the chart lists the currency, but without a rate to itself
        if (from == to || !IsUsableRatio(ratio) || !IsUsableRatio(inverse)) continue;
        rates[from].push_back({from, to, ratio});
        rates[to].push_back({to, from, inverse, ratio});
    }
}

std::optional<int64_t> CurrencyConversionChart::GetPriceForAmount(const std::string& source,
                                                                  const std::string& destination,
                                                                  int64_t amount) const {
    if (amount < 0) throw InvalidCurrencyAmountException(amount);
    const auto* conversions = rates.Find(source);
    if (!conversions) return std::nullopt;
    const auto rate = std::ranges::find(*conversions, destination, &CurrencyConversionRate::DestinationCurrency);
    if (rate == conversions->end()) return std::nullopt;
    const auto units = static_cast<long double>(amount);
    long double price = std::ceil(units / rate->Ratio);
    // The rounded ratio may be slightly too favourable, so large amounts would bring back more than they cost.
    if (rate->DefinedRatio > 0) price = std::max(price, LeastPrice(units, rate->DefinedRatio));
    constexpr int64_t most = std::numeric_limits<int64_t>::max();
    return price < static_cast<long double>(most) ? int64_t(price) : most;
}

}  // namespace Harrowen::Platform
