/*
 * Holds the item counts and the three loadout lists in memory and tells observers about changes.
 * Inventory functions notify directly, while loadout edits end in SaveLoadouts, which writes the
 * preferences first. FindLoadout maps an item type to its list for both reading and editing, so a
 * type that it doesn't know has no loadout anywhere.
 */
#include "metagame/consumables/MetagameConsumablesCache.h"

#include <algorithm>

#include "data/game/ConstantsData.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/MetaItemsData.h"
#include "protocol/economy/get_consumables.pb.h"

namespace Stratolance {
namespace {

const ConsumableLoadouts DefaultLoadouts{
    .missiles = {"missile_fast_1", "missile_strong_1", "missile_tracking_1"},
    .countermeasures = {"flare_1"},
    .enhancements = {"attack_double_damage_1", "defense_half_damage_1", "heal_big_1"},
};

/// Returns false for loadouts saved by old versions of the game. Their items had no tiers and don't exist any more.
bool AllHaveTiers(const ConsumableLoadouts& loadouts) {
    for (auto* loadout : {&loadouts.missiles, &loadouts.countermeasures, &loadouts.enhancements}) {
        for (const std::string& itemId : *loadout) {
            // An empty id passes as an empty slot. One item without a tier is enough to reject all
            // three lists.
            if (!itemId.empty() && !Consumable::HasTierFromId(itemId)) return false;
        }
    }
    return true;
}

/// Null for types without a loadout.
std::vector<std::string>* FindLoadout(ConsumableLoadouts& loadouts, ConsumableType type) {
    switch (type) {
        case ConsumableType::Missile:
            return &loadouts.missiles;
        case ConsumableType::Countermeasure:
            return &loadouts.countermeasures;
        case ConsumableType::Enhancement:
            return &loadouts.enhancements;
        default:
            return nullptr;
    }
}

bool IsBuiltInItem(std::string_view itemId) {
    return itemId.find("default") != std::string_view::npos;
}

}  // namespace

// Inventory

void MetagameConsumablesCache::UpdateCache(const MessageList<protos::Consumable>& consumables) {
    // The reply replaces the whole inventory, so items that it doesn't list are gone afterwards.
    // If an id occurs twice, the last amount counts.
    inventory.clear();
    for (auto& message : consumables) inventory[message.item_id()] = message.amount();
    NotifyObservers();
}

int MetagameConsumablesCache::GetAmount(std::string_view itemId) const {
    if (const int* amount = inventory.Find(itemId)) return *amount;
    // Reached only for ids without an inventory entry. A built-in item that has an entry returns
    // the stored amount instead of -1.
    return IsBuiltInItem(itemId) ? -1 : 0;
}

bool MetagameConsumablesCache::HasMetaItemsOfType(const MetaItemsData& metaItems, std::string_view metaItemType) const {
    auto items = metaItems.GetByItemType(metaItemType);
    // Comparing with 0 leaves out built-in items, whose -1 means unlimited and not owned units.
    return std::any_of(items.begin(), items.end(), [&](auto* item) { return GetAmount(item->id) > 0; });
}

void MetagameConsumablesCache::Add(const std::string& itemId, int amount) {
    int& held = inventory[itemId];
    // Removing more than the player holds stops at 0: with 2 held, an amount of -5 leaves 0.
    held = std::max(0, Engine::AddSaturated(held, amount));
    NotifyObservers();
}

void MetagameConsumablesCache::Consume(const Amounts& used) {
    for (auto& [itemId, amount] : used) {
        if (itemId == ConstantsData::FixedConsumableMissile) continue;
        // Items without an entry are skipped and get none, so GetAmount still returns -1 for a
        // built-in item after its use. With 3 held and 5 used, 0 remain.
        if (int* held = inventory.Find(itemId)) *held = std::max(0, *held - amount);
    }
    NotifyObservers();
}

// Loadouts

void MetagameConsumablesCache::RestoreLoadouts() {
    // The defaults apply only if nothing was saved. Loadouts that fail the tier check are replaced
    // by empty lists, not by the defaults, and the empty lists are saved at once.
    loadouts = EnvPlayerPrefs::GetConsumableLoadouts().value_or(DefaultLoadouts);
    if (!AllHaveTiers(loadouts)) ClearLoadouts();
}

const MetagameConsumablesCache::Loadout& MetagameConsumablesCache::GetLoadout(ConsumableType type) const {
    static const Loadout none;
    // The cast lets this const function share FindLoadout with the editing functions. The list is
    // handed out as const again, so callers can't change it without SaveLoadouts.
    const Loadout* loadout = FindLoadout(const_cast<ConsumableLoadouts&>(loadouts), type);
    return loadout ? *loadout : none;
}

bool MetagameConsumablesCache::IsLoadoutFull(ConsumableType type) const {
    switch (type) {
        case ConsumableType::Missile:
        case ConsumableType::Enhancement:
            return GetLoadout(type).size() >= MaxLoadoutAmount;
        case ConsumableType::Countermeasure:
            return GetLoadout(type).size() >= MaxCountermeasureLoadoutAmount;
        default:
            return true;
    }
}
std::string MetagameConsumablesCache::GetLoadoutItem(ConsumableType type, size_t index) const {
    const Loadout& loadout = GetLoadout(type);
    return index < loadout.size() ? loadout[index] : "";
}
std::optional<size_t> MetagameConsumablesCache::GetIndexInLoadout(ConsumableType type, std::string_view text) const {
    const Loadout& loadout = GetLoadout(type);
    // Matches part of an id, so "flare" finds "flare_1". IsItemAlreadySelected compares whole ids
    // instead.
    auto found = std::find_if(loadout.begin(), loadout.end(), [&](auto& id) { return id.find(text) != id.npos; });
    if (found == loadout.end()) return std::nullopt;
    return size_t(found - loadout.begin());
}
bool MetagameConsumablesCache::IsItemAlreadySelected(std::string_view itemId) const {
    auto holds = [&](const Loadout& loadout) { return std::count(loadout.begin(), loadout.end(), itemId) > 0; };
    return holds(MissileLoadout()) || holds(CountermeasureLoadout()) || holds(EnhancementLoadout());
}

ConsumableLoadouts MetagameConsumablesCache::GetUnequippedConsumables(const ConsumableCollection& consumables) const {
    ConsumableLoadouts unequipped;
    for (auto& [itemId, amount] : inventory) {
        const Consumable* consumable = consumables.GetById(itemId);
        // Skips used-up items, whose entries stay in the inventory with amount 0, and ids that the
        // collection doesn't know.
        if (amount <= 0 || !consumable || IsItemAlreadySelected(itemId)) continue;
        if (auto* list = FindLoadout(unequipped, consumable->consumableDisplayInfo->Type())) list->push_back(itemId);
    }
    return unequipped;
}

void MetagameConsumablesCache::AddToLoadout(ConsumableType type, const std::string& itemId, size_t index) {
    Loadout* loadout = FindLoadout(loadouts, type);
    if (!loadout || std::count(loadout->begin(), loadout->end(), itemId)) return;
    // An index past the end never leaves a gap: with 2 items, index 7 appends the new one at index
    // 2.
    if (index < loadout->size()) {
        (*loadout)[index] = itemId;
    } else if (loadout->size() < MaxLoadoutAmount) {
        loadout->push_back(itemId);
    } else {
        // The list is full and nothing changed, so there is nothing to save or to tell observers.
        return;
    }
    SaveLoadouts();
}
void MetagameConsumablesCache::SwapLoadoutElements(ConsumableType type, const std::string& a, const std::string& b) {
    Loadout* loadout = FindLoadout(loadouts, type);
    if (!loadout) return;
    for (std::string& itemId : *loadout) {
        // Swaps by id in one pass, so x, y, z with x and z swapped becomes z, y, x. If just one of
        // the two ids is in the list, it is replaced by the other.
        if (itemId == a || itemId == b) itemId = std::string(itemId == a ? b : a);
    }
    SaveLoadouts();
}
void MetagameConsumablesCache::RemoveFromLoadout(ConsumableType type, size_t index) {
    Loadout* loadout = FindLoadout(loadouts, type);
    if (!loadout || index >= loadout->size()) return;
    loadout->erase(loadout->begin() + ptrdiff_t(index));
    SaveLoadouts();
}
void MetagameConsumablesCache::ClearLoadouts() {
    loadouts = {};
    SaveLoadouts();
}

void MetagameConsumablesCache::SaveLoadouts() {
    // Saved before observers run, so one that reads the preferences already finds the new
    // loadouts.
    EnvPlayerPrefs::SetConsumableLoadouts(loadouts);
    NotifyObservers();
}

}  // namespace Stratolance
