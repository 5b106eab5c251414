#pragma once

#include <string>
#include <string_view>

namespace Stratolance {

/// The kinds of lootboxes, the common ones from the poorest to the richest.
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
    /// In any letter case. Throws std::invalid_argument for an unknown one.
    static LootboxQuality FromString(std::string_view quality);

    std::string Id() const;
    /// For sorting, from 1.
    int GetQualityIndex() const { return value + 1; }

    friend constexpr bool operator==(LootboxQuality, LootboxQuality) = default;

private:
    Value value;
};

}  // namespace Stratolance
