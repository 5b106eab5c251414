#pragma once

#include <functional>
#include <vector>

#include "engine/ui/ScrollArea.h"
#include "screens/inventory/LoadoutSlotView.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

/// The item tiles of a grid, one of which can be selected.
class InventorySlots {
public:
    struct Entry {
        const Consumable* consumable;
        Engine::Ref<LoadoutSlotView> slot;
        /// Aircraft that a paint job is for. Empty for other items.
        std::string aircraftId;
    };

    const std::vector<Entry>& Entries() const { return entries; }
    bool IsEmpty() const { return tiles.empty(); }
    /// Removes all entries and destroys their tiles.
    void Clear();

    /// Adds a copy of the template to the grid and returns it for the caller to fill. Call Add to make it selectable.
    template <class Slot>
    Slot& Create(const Slot& slotTemplate, const Engine::ScrollArea& grid, std::function<void()> whenTapped) {
        Slot& slot = AddRow(slotTemplate, grid.Content()->Owner());
        taps += slot.OnSlotClicked.Subscribe(std::move(whenTapped));
        tiles.emplace_back(&slot.Owner());
        return slot;
    }
    /// Registers a tile made by Create, so that it can be found and selected by its item.
    void Add(const Consumable& consumable, LoadoutSlotView& slot, const std::string& aircraftId = {}) {
        entries.push_back({&consumable, &slot, aircraftId});
    }

    /// Find and GetItemView return null if the grid doesn't have the item.
    const Entry* Find(std::string_view itemId, std::string_view aircraftId = {}) const;
    LoadoutSlotView* GetItemView(std::string_view itemId) const;
    /// Highlights only the tile of this item. Null highlights none.
    void ShowSelected(const Consumable* selected, std::string_view aircraftId = {});

private:
    std::vector<Entry> entries;
    std::vector<Engine::Ref<Engine::Entity>> tiles;
    Engine::Subscriptions taps;
};

}  // namespace Stratolance
