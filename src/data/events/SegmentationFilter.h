#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Describe.h"

namespace Stratolance {

class IPlayerState;

/// What a filter may ask about a player. Unknown facts pass every condition.
struct SegmentationEntry {
    std::optional<int64_t> xp, tier;
    std::optional<bool> hasDivAduz;
    /// Seconds since 1970.
    std::optional<int64_t> createdAtDate;
    std::optional<bool> isSplitServer;

    static SegmentationEntry Create(const IPlayerState& player);
};

/// A condition as configuration writes it: {"Value": 5}.
template <class T>
struct Nested {
    T value{};
    void Describe(Engine::Fields& fields) { fields("Value", value); }
};
using NestedLong = Nested<int64_t>;
using NestedDouble = Nested<double>;
using NestedBool = Nested<bool>;

/// Which players an event admits. Bounds are inclusive; an absent condition admits everybody.
struct SegmentationFilter {
    std::optional<NestedLong> minXP, maxXP, minTier, maxTier;
    std::optional<NestedBool> hasDivAduz;
    std::optional<NestedLong> minCreatedAtDate, maxCreatedAtDate;
    std::optional<NestedBool> isServerEvent;

    void Describe(Engine::Fields& fields);
    bool IsEntryValid(const SegmentationEntry& entry) const;
};

}  // namespace Stratolance
