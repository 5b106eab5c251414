#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

/// Quality of a lootbox. Bronze to Diamond are ordered by their value.
class LootboxQuality {
public:
    enum Value : int {
        Bronze,
        Silver,
        Gold,
        Platinum,
        Diamond,
        Tutorial,
        BronzeWar,
        SilverWar,
        GoldWar,
        PlatinumWar,
        DiamondWar
    };

    constexpr LootboxQuality(Value value) : value(value) {}
    /// Parses a name in any letter case. Throws std::invalid_argument if it is unknown.
    static LootboxQuality FromString(std::string_view quality);

    std::string Id() const;
    /// Returns a number for sorting, starting at 1.
    int GetQualityIndex() const { return value + 1; }

    friend constexpr bool operator==(LootboxQuality, LootboxQuality) = default;

private:
    Value value;
};

}  // namespace Stratolance
