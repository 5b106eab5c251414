#pragma once

#include <cstdint>
#include <string>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform {

/// Amounts by currency type, such as "gems".
using CurrencyAmounts = Engine::OrderedMap<std::string, int64_t>;

/// An amount of one of the game's currencies.
struct Currency {
    std::string Type;
    int64_t Amount = 0;

    bool operator==(const Currency&) const = default;
    std::string ToString() const { return "Currency { Type: " + Type + ", Amount: " + std::to_string(Amount) + " }"; }
};

/// An exchange of currencies: the player pays Source and gets Target.
struct ConversionPair {
    Currency Source, Target;

    bool operator==(const ConversionPair&) const = default;
    /// Returns a text such as "30(gems) -> 500(coins)".
    std::string ToString() const {
        return std::to_string(Source.Amount) + "(" + Source.Type + ") -> " + std::to_string(Target.Amount) + "(" +
               Target.Type + ")";
    }
};

}  // namespace Harrowen::Platform
