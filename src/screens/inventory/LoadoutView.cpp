/*
 * Shows one kind's equipped items in a row of slots and changes what is equipped. Clicks on a slot
 * are passed on with its index, and the listener decides what they do. ShowLoadout redraws the row
 * from the consumables cache, while EquipConsumable changes only the cache, so the row has to be
 * shown again afterwards.
 */
#include "screens/inventory/LoadoutView.h"

#include <algorithm>

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/EnhancementData.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<LoadoutView> registered;

/// Number of these items that a player may use in one match.
static int MaxPerMatch(const RemoteConfigCollection& configs, ConsumableType type, const std::string& itemId) {
    if (type == ConsumableType::Missile) return configs.Missile().MaxPerMatch();
    if (type == ConsumableType::Countermeasure) return configs.PlayerCountermeasure().MaxPerMatch();
    const Enhancement* enhancement = configs.Enhancements().Enhancements().Find(itemId);
    // An id without an enhancement entry gets no limit, so its amount is shown uncapped.
    return enhancement ? enhancement->maxPerMatch : LoadoutSlotView::NoMaximum;
}

void LoadoutView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("titleText", titleText)("slots", slots);
}

void LoadoutView::OnCreate() {
    for (size_t i = 0; i < slots.size(); ++i) {
        // The index is captured by value, as each handler outlives the loop. It is the position in
        // the slots list, which therefore has to match the order of the loadout.
        slots[i]->OnSlotClicked.Add([this, i] { OnSlotClicked(i); });
        slots[i]->OnRemoveClicked.Add([this, i] { OnSlotRemoveClicked(i); });
    }
}

void LoadoutView::SetSlotCount(size_t count) {
    for (size_t i = 0; i < slots.size(); ++i) slots[i]->Owner().SetActive(i < count);
}

void LoadoutView::EmptyAll() {
    for (auto& slot : slots) slot->SetEmpty();
}

// An empty optional equals no index, which is how DeselectAll clears the whole row. An index past
// the last slot has the same effect.
void LoadoutView::SelectSlot(std::optional<size_t> index) {
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i]->ShowRemove(index == i);
        slots[i]->SetActive(index == i);
    }
}

void LoadoutView::ShowLoadout(ConsumableType type, const ScreenServices& services) {
    // Slots beyond the end of the loadout aren't visited below, so without this they would keep
    // showing items that have been removed. The selection survives, because emptying and filling
    // leave the highlight and the removable flag alone.
    EmptyAll();
    const MetagameConsumablesCache& consumables = *services.caches.consumables;
    const auto& loadout = consumables.GetLoadout(type);
    for (size_t i = 0; i < std::min(loadout.size(), slots.size()); ++i) {
        const Consumable* item = services.collections.consumables.GetById(loadout[i]);
        // An id without a known item leaves its slot empty, and the later items keep their
        // positions.
        if (!item) continue;
        slots[i]->SetConsumable(*item, consumables.GetAmount(item->id), MaxPerMatch(services.configs, type, item->id));
    }
}

const char* TitleKeyOf(ConsumableType type) {
    switch (type) {
        case ConsumableType::Missile:
            return "missiles";
        case ConsumableType::Countermeasure:
            return "countermeasures";
        case ConsumableType::Enhancement:
            return "enhancements";
        case ConsumableType::Decal:
            return "decals";
        case ConsumableType::PaintJob:
            return "paintJobs";
        case ConsumableType::MetaItem:
            return "metaItems";
        case ConsumableType::Shard:
            return "shards";
        default:
            return "inventory";
    }
}

void EquipConsumable(MetagameConsumablesCache& consumables, const Consumable& item, size_t index) {
    const ConsumableType type = item.consumableDisplayInfo->Type();
    const auto isThere = [&] { return std::ranges::count(consumables.GetLoadout(type), item.id) > 0; };
    if (isThere()) {
        const std::string other = consumables.GetLoadoutItem(type, index);
        // Equipping C into slot 0 of A, B, C gives C, B, A. Choosing the slot that already holds
        // the item changes nothing.
        if (!other.empty() && other != item.id) consumables.SwapLoadoutElements(type, other, item.id);
        return;
    }
    // The item itself isn't in the loadout at this point, so a match on the display id is another
    // tier of it. Its position is read before the new tier is added.
    const auto otherTier = consumables.GetIndexInLoadout(type, item.consumableDisplayInfo->Id());
    consumables.AddToLoadout(type, item.id, index);
    // The old tier is removed only once the new one is really in the loadout, so a failed add
    // doesn't cost the player the equipped item. If both share the slot, there is nothing left to
    // remove.
    if (otherTier && *otherTier != index && isThere()) consumables.RemoveFromLoadout(type, *otherTier);
}

}  // namespace Stratolance
