#pragma once

#include <cstdint>
#include <string>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform {

/// By currency type, such as "gems".
using CurrencyAmounts = Engine::OrderedMap<std::string, int64_t>;

/// An amount of one of the game's currencies.
struct Currency {
    std::string Type;
    int64_t Amount = 0;

    bool operator==(const Currency&) const = default;
    std::string ToString() const { return "Currency { Type: " + Type + ", Amount: " + std::to_string(Amount) + " }"; }
};

/// What is paid, and what it buys.
struct ConversionPair {
    Currency Source, Target;

    bool operator==(const ConversionPair&) const = default;
    /// As in "30(gems) -> 500(coins)".
    std::string ToString() const {
        return std::to_string(Source.Amount) + "(" + Source.Type + ") -> " + std::to_string(Target.Amount) + "(" +
               Target.Type + ")";
    }
};

}  // namespace Harrowen::Platform
