#include "screens/inventory/InventorySlots.h"

#include "data/items/ConsumableCollection.h"

namespace Stratolance {

void InventorySlots::Clear() {
    taps.Clear();
    entries.clear();
    for (auto& tile : tiles) {
        if (!tile) continue;
        // They live to the end of the frame, and mustn't take the place of those to come.
        tile->SetActive(false);
        tile->Destroy();
    }
    tiles.clear();
}

LoadoutSlotView* InventorySlots::GetItemView(std::string_view itemId) const {
    for (const Entry& entry : entries) {
        if (entry.consumable->id == itemId) return entry.slot.Get();
    }
    return nullptr;
}

void InventorySlots::ShowSelected(const Consumable* selected) {
    for (const Entry& entry : entries) entry.slot->SetActive(selected && entry.consumable->id == selected->id);
}

}  // namespace Stratolance
