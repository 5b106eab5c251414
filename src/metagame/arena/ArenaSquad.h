#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace protos {
class ArenaSquad;
}

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// Position of an aircraft in a squad. Empty positions are filled in this order.
enum class ArenaSquadSlotName { FrontTop, FrontBottom, RearTop, RearMiddle, RearBottom };

struct SquadSlotInfo {
    ArenaSquadSlotName slotName = ArenaSquadSlotName::FrontTop;
    std::string aircraftId;

    bool IsEmpty() const { return aircraftId.empty(); }

    // Conversions from and to the slot's name in the server's messages, such as "front_top".

    /// Throws std::invalid_argument if the text isn't the name of a slot.
    static ArenaSquadSlotName ArenaSlotNameFromProto(std::string_view text);
    static std::string ArenaSlotNameToProto(ArenaSquadSlotName slotName);
};

/// The aircraft that the player attacks and defends with in the arena.
struct SquadInfo {
    /// Slots that the player has, filled or empty. Slots that are missing here can't be filled.
    Engine::OrderedMap<ArenaSquadSlotName, SquadSlotInfo> slots;

    SquadInfo() = default;
    explicit SquadInfo(const protos::ArenaSquad& message);

    std::optional<ArenaSquadSlotName> FindEmptySlot() const;
    std::optional<ArenaSquadSlotName> FindAircraft(std::string_view aircraftId) const;
    int AmountOfSlotsInUse() const;
    /// Returns the sum of the power of all aircraft, with the upgrades and stars of those that the player owns.
    int64_t CalculateSquadPower(const RemoteConfigCollection& configs, const MetagameCacheCollection& caches) const;
};

}  // namespace Stratolance
