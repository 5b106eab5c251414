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

/// What the player holds in amounts, and which of it he takes into matches. The loadouts are kept on this device; the
/// server hears of them when he looks for a match.
class MetagameConsumablesCache final : public MetagameCache<MetagameConsumablesCache> {
public:
    using Amounts = Engine::OrderedMap<std::string, int>;
    using Loadout = std::vector<std::string>;

    MetagameConsumablesCache() { RestoreLoadouts(); }

    // The inventory

    void UpdateCache(const MessageList<protos::Consumable>& consumables);

    const Amounts& Inventory() const { return inventory; }
    /// -1 for built-in items, which never run out.
    int GetAmount(std::string_view itemId) const;
    bool HasMetaItemsOfType(const MetaItemsData& metaItems, std::string_view metaItemType) const;
    void Add(const std::string& itemId, int amount);
    /// Never takes more than there is.
    void Consume(const Amounts& used);

    // The loadouts: missiles, countermeasures and enhancements, in the order in which the player sees them

    /// What the player took along last on this device.
    void RestoreLoadouts();

    static constexpr size_t MaxLoadoutAmount = 3;
    static constexpr size_t MaxCountermeasureLoadoutAmount = 1;

    const Loadout& MissileLoadout() const { return loadouts.missiles; }
    const Loadout& CountermeasureLoadout() const { return loadouts.countermeasures; }
    const Loadout& EnhancementLoadout() const { return loadouts.enhancements; }
    /// Empty for other types.
    const Loadout& GetLoadout(ConsumableType type) const;
    /// Other types have no room.
    bool IsLoadoutFull(ConsumableType type) const;
    /// Empty when nothing is at that place.
    std::string GetLoadoutItem(ConsumableType type, size_t index) const;
    /// The place of the first item whose id contains the text, such as its archetype.
    std::optional<size_t> GetIndexInLoadout(ConsumableType type, std::string_view text) const;
    bool IsItemAlreadySelected(std::string_view itemId) const;
    /// What the player has but doesn't take along.
    ConsumableLoadouts GetUnequippedConsumables(const ConsumableCollection& consumables) const;

    /// In place of the item at that place, or behind the others while there is room. Nothing happens for one that is in
    /// the loadout already.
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
