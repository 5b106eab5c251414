#pragma once

#include <string_view>

namespace Stratolance {

/// How rare goods are, as their records name it.
struct Rarity {
    static constexpr const char* Common = "Common";
    static constexpr const char* Rare = "Rare";
    static constexpr const char* Epic = "Epic";
    static constexpr const char* Legendary = "Legendary";

    /// From 1 for common goods; 0 for any other text.
    static int GetRarityIndex(std::string_view rarity);
    /// -1, 0 or 1. Other texts count as the lowest.
    static int CompareRarityAsc(std::string_view a, std::string_view b);
    static int CompareRarityDesc(std::string_view a, std::string_view b) { return CompareRarityAsc(b, a); }
};

}  // namespace Stratolance
