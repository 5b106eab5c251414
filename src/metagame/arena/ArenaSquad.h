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

/// Where an aircraft stands in a squad, in the order in which places are filled.
enum class ArenaSquadSlotName { FrontTop, FrontBottom, RearTop, RearMiddle, RearBottom };

struct SquadSlotInfo {
    ArenaSquadSlotName slotName = ArenaSquadSlotName::FrontTop;
    std::string aircraftId;

    bool IsEmpty() const { return aircraftId.empty(); }

    // As the server writes it: "front_top"

    /// Throws for a text that names none.
    static ArenaSquadSlotName ArenaSlotNameFromProto(std::string_view text);
    static std::string ArenaSlotNameToProto(ArenaSquadSlotName slotName);
};

/// The aircraft that defend the player's place in the arena.
struct SquadInfo {
    /// A place that isn't there can't be filled.
    Engine::OrderedMap<ArenaSquadSlotName, SquadSlotInfo> slots;

    SquadInfo() = default;
    explicit SquadInfo(const protos::ArenaSquad& message);

    std::optional<ArenaSquadSlotName> FindEmptySlot() const;
    std::optional<ArenaSquadSlotName> FindAircraft(std::string_view aircraftId) const;
    int AmountOfSlotsInUse() const;
    /// With the parts and stars of aircraft that the player owns.
    int64_t CalculateSquadPower(const RemoteConfigCollection& configs, const MetagameCacheCollection& caches) const;
};

}  // namespace Stratolance
