#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Describe.h"

namespace Stratolance {

class IPlayerState;

/// Data of a player that filters can check. Fields that are empty pass every condition.
struct SegmentationEntry {
    std::optional<int64_t> xp, tier;
    std::optional<bool> hasDivAduz;
    /// Unix seconds.
    std::optional<int64_t> createdAtDate;
    std::optional<bool> isSplitServer;

    static SegmentationEntry Create(const IPlayerState& player);
};

/// A condition as it is written in the configuration: {"Value": 5}.
template <class T>
struct Nested {
    T value{};
    void Describe(Engine::Fields& fields) { fields("Value", value); }
};
using NestedLong = Nested<int64_t>;
using NestedDouble = Nested<double>;
using NestedBool = Nested<bool>;

/// Conditions for the players who can take part in an event. Limits are inclusive, and empty conditions accept every
/// player.
struct SegmentationFilter {
    std::optional<NestedLong> minXP, maxXP, minTier, maxTier;
    std::optional<NestedBool> hasDivAduz;
    std::optional<NestedLong> minCreatedAtDate, maxCreatedAtDate;
    std::optional<NestedBool> isServerEvent;

    void Describe(Engine::Fields& fields);
    bool IsEntryValid(const SegmentationEntry& entry) const;
};

}  // namespace Stratolance
