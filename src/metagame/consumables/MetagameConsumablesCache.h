#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/preferences/EnvPlayerPrefs.h"
#include "data/items/ConsumablesData.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class Consumable;
}

namespace Stratolance {

class ConsumableCollection;
class MetaItemsData;

/// The consumable items that the player owns, and the loadouts that they take into matches. Loadouts are saved on this
/// device; matchmaking requests send them to the server.
class MetagameConsumablesCache final : public MetagameCache<MetagameConsumablesCache> {
public:
    using Amounts = Engine::OrderedMap<std::string, int>;
    using Loadout = std::vector<std::string>;

    MetagameConsumablesCache() { RestoreLoadouts(); }

    // Inventory

    void UpdateCache(const MessageList<protos::Consumable>& consumables);

    const Amounts& Inventory() const { return inventory; }
    /// Returns -1 for built-in items, which never run out.
    int GetAmount(std::string_view itemId) const;
    bool HasMetaItemsOfType(const MetaItemsData& metaItems, std::string_view metaItemType) const;
    void Add(const std::string& itemId, int amount);
    /// Subtracts the used amounts. Amounts never fall below 0. Skips the missile that every jet has.
    void Consume(const Amounts& used);

    // Loadouts: the missiles, countermeasures and enhancements for matches, in the order in which they are shown.

    /// Loads the loadouts that the player last used on this device.
    void RestoreLoadouts();

    static constexpr size_t MaxLoadoutAmount = 3;
    static constexpr size_t MaxCountermeasureLoadoutAmount = 1;

    const Loadout& MissileLoadout() const { return loadouts.missiles; }
    const Loadout& CountermeasureLoadout() const { return loadouts.countermeasures; }
    const Loadout& EnhancementLoadout() const { return loadouts.enhancements; }
    /// Returns an empty loadout for all other types.
    const Loadout& GetLoadout(ConsumableType type) const;
    /// Always true for types without a loadout.
    bool IsLoadoutFull(ConsumableType type) const;
    /// Empty if there is no item at this index.
    std::string GetLoadoutItem(ConsumableType type, size_t index) const;
    /// Returns the index of the first item whose id contains the text, such as its archetype.
    std::optional<size_t> GetIndexInLoadout(ConsumableType type, std::string_view text) const;
    bool IsItemAlreadySelected(std::string_view itemId) const;
    /// Returns the items that the player owns but that are in no loadout.
    ConsumableLoadouts GetUnequippedConsumables(const ConsumableCollection& consumables) const;

    /// Replaces the item at the index, or appends the new one if the index is past the end and there is room. Does
    /// nothing if the item is already in the loadout.
    void AddToLoadout(ConsumableType type, const std::string& itemId, size_t index);
    void SwapLoadoutElements(ConsumableType type, const std::string& a, const std::string& b);
    void RemoveFromLoadout(ConsumableType type, size_t index);
    void ClearLoadouts();

private:
    void SaveLoadouts();

    Amounts inventory;
    ConsumableLoadouts loadouts;
};

}  // namespace Stratolance
