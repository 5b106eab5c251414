#pragma once

#include <string_view>

#include "data/KnownNames.h"

namespace Stratolance {

/// Rarities of items, as they are written in the configuration.
struct Rarity {
    static constexpr const char* Common = "Common";
    static constexpr const char* Rare = "Rare";
    static constexpr const char* Epic = "Epic";
    static constexpr const char* Legendary = "Legendary";

    /// Returns all rarities, the most common first.
    static KnownNames All() { return {Common, Rare, Epic, Legendary}; }
    /// Returns 1 for common items and higher numbers for rarer ones. Returns 0 if the text isn't a rarity.
    static int GetRarityIndex(std::string_view rarity);
    /// Returns -1, 0 or 1. Unknown texts are lower than all rarities.
    static int CompareRarityAsc(std::string_view a, std::string_view b);
    static int CompareRarityDesc(std::string_view a, std::string_view b) { return CompareRarityAsc(b, a); }
};

}  // namespace Stratolance
