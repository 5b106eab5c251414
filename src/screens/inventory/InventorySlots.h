#pragma once

#include <functional>
#include <vector>

#include "engine/ui/ScrollArea.h"
#include "screens/inventory/LoadoutSlotView.h"

namespace Stratolance {

/// The tiles of a grid of items, of which one is the selected one.
class InventorySlots {
public:
    struct Entry {
        const Consumable* consumable;
        Engine::Ref<LoadoutSlotView> slot;
        /// Of a paint job, which the player may have for several.
        std::string aircraftId;
    };

    const std::vector<Entry>& Entries() const { return entries; }
    bool IsEmpty() const { return tiles.empty(); }
    /// Takes all tiles away.
    void Clear();

    /// A copy of a template, to be filled by the caller.
    template <class Slot>
    Slot& Create(const Slot& slotTemplate, const Engine::ScrollArea& grid, std::function<void()> whenTapped) {
        Engine::Entity& copy = slotTemplate.Owner().Clone(&grid.Content()->Owner());
        copy.SetActive(true);
        Slot& slot = *copy.template Get<Slot>();
        taps += slot.OnSlotClicked.Subscribe(std::move(whenTapped));
        tiles.emplace_back(&copy);
        return slot;
    }
    /// It can be selected from now on.
    void Add(const Consumable& consumable, LoadoutSlotView& slot, const std::string& aircraftId = {}) {
        entries.push_back({&consumable, &slot, aircraftId});
    }

    /// Null when there is none.
    const Entry* Find(std::string_view itemId, std::string_view aircraftId = {}) const;
    LoadoutSlotView* GetItemView(std::string_view itemId) const;
    /// Null for none.
    void ShowSelected(const Consumable* selected, std::string_view aircraftId = {});

private:
    std::vector<Entry> entries;
    std::vector<Engine::Ref<Engine::Entity>> tiles;
    Engine::Subscriptions taps;
};

}  // namespace Stratolance
