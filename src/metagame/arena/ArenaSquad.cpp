/*
 * Converts the player's arena squad between slot names in text and the enum, and answers questions
 * about its slots. The slots are held in a map by slot name, which contains only those that the
 * message listed. The squad's power is calculated on demand from the catalogue and the owned
 * aircraft, so it follows upgrades without being stored.
 */
#include "metagame/arena/ArenaSquad.h"

#include <algorithm>
#include <stdexcept>

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "protocol/social/arena.pb.h"

namespace Stratolance {

// The index of each text is the value of its ArenaSquadSlotName, and both conversions cast between
// them. The order here and in the enum must therefore change together.
static constexpr const char* SlotTexts[] = {"front_top", "front_bottom", "rear_top", "rear_middle", "rear_bottom"};

// Throws on an unknown name, so constructing a SquadInfo from a message with such a slot throws as
// well.
ArenaSquadSlotName SquadSlotInfo::ArenaSlotNameFromProto(std::string_view text) {
    const auto found = std::ranges::find(SlotTexts, text);
    if (found == std::end(SlotTexts)) throw std::invalid_argument("invalid slot: " + std::string(text));
    return ArenaSquadSlotName(found - SlotTexts);
}
std::string SquadSlotInfo::ArenaSlotNameToProto(ArenaSquadSlotName slotName) {
    if (size_t(slotName) >= std::size(SlotTexts)) throw std::out_of_range("slotName");
    return SlotTexts[size_t(slotName)];
}

SquadInfo::SquadInfo(const protos::ArenaSquad& message) {
    for (auto& slot : message.slots()) {
        const ArenaSquadSlotName name = SquadSlotInfo::ArenaSlotNameFromProto(slot.slot_name());
        // If a message repeats a slot, the last aircraft wins.
        slots[name] = {name, slot.aircraft_id()};
    }
}

std::optional<ArenaSquadSlotName> SquadInfo::FindEmptySlot() const {
    std::optional<ArenaSquadSlotName> first;
    for (auto& [name, slot] : slots) {
        // Picks the smallest enum value, whatever order the map iterates in. For the first empty
        // slot, value_or compares the name with itself.
        if (slot.IsEmpty()) first = std::min(first.value_or(name), name);
    }
    return first;
}
std::optional<ArenaSquadSlotName> SquadInfo::FindAircraft(std::string_view aircraftId) const {
    for (auto& [name, slot] : slots) {
        // An empty slot never matches, whatever id is asked for.
        if (!slot.IsEmpty() && slot.aircraftId == aircraftId) return name;
    }
    return std::nullopt;
}
int SquadInfo::AmountOfSlotsInUse() const {
    return int(std::ranges::count_if(slots, [](auto& entry) { return !entry.second.IsEmpty(); }));
}

int64_t SquadInfo::CalculateSquadPower(const RemoteConfigCollection& configs,
                                       const MetagameCacheCollection& caches) const {
    int64_t power = 0;
    for (auto& [name, slot] : slots) {
        const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(slot.aircraftId);
        // A slot whose id isn't in the catalogue adds nothing to the sum.
        if (!aircraft) continue;
        const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(slot.aircraftId);
        // An owned aircraft counts with its upgrades, any other with the catalogue's base power.
        // An owned one worth 450 and an unowned one with a base of 300 give 750.
        power += owned ? GetAttributesWithUpgrades(*owned, configs, caches, false, true).GetAircraftPower()
                       : aircraft->Power();
    }
    return power;
}

}  // namespace Stratolance
