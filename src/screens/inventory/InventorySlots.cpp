#include "screens/inventory/InventorySlots.h"

#include "data/items/ConsumableCollection.h"

namespace Stratolance {

void InventorySlots::Clear() {
    taps.Clear();
    entries.clear();
    for (auto& tile : tiles) {
        if (!tile) continue;
        // Destroyed tiles live until the end of the frame. If active, they would take up room in the grid.
        tile->SetActive(false);
        tile->Destroy();
    }
    tiles.clear();
}

const InventorySlots::Entry* InventorySlots::Find(std::string_view itemId, std::string_view aircraftId) const {
    for (const Entry& entry : entries) {
        if (entry.consumable->id == itemId && entry.aircraftId == aircraftId) return &entry;
    }
    return nullptr;
}
LoadoutSlotView* InventorySlots::GetItemView(std::string_view itemId) const {
    const Entry* entry = Find(itemId);
    return entry ? entry->slot.Get() : nullptr;
}

void InventorySlots::ShowSelected(const Consumable* selected, std::string_view aircraftId) {
    const Entry* shown = selected ? Find(selected->id, aircraftId) : nullptr;
    for (const Entry& entry : entries) entry.slot->SetActive(&entry == shown);
}

}  // namespace Stratolance
