/*
 * Runs the popup where the player fills the missile, enhancement and countermeasure loadouts. A
 * click on a loadout slot goes to ShowItems, which lists the items of that kind in the grid and
 * selects both a grid item and a slot. The select button then equips that item into that slot. The
 * kind, the item's id and the slot index are kept between clicks and have to stay in step.
 * Equipping and removing change the consumables cache, whose observer redraws the panels.
 */
#include "screens/inventory/LoadoutViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "engine/ui/Layout.h"
#include "libs/localization/CapitalText.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "screens/common/ItemUtils.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

const Engine::RegisterComponents<LoadoutPopupView> registered;

void LoadoutPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("backdrop", backdrop)("closeButton", closeButton)("missileLoadout", missileLoadout);
    fields("enhancementLoadout", enhancementLoadout)("countermeasureLoadout", countermeasureLoadout);
    fields("titleText", titleText)("grid", grid)("slotPrefab", slotPrefab)("itemNameText", itemNameText);
    fields("itemDescriptionText", itemDescriptionText)("tierText", tierText)("statsText", statsText);
    fields("selectButton", selectButton)("selected", selected);
    fields("missilePopup", missilePopup)("enhancementPopup", enhancementPopup)("countermeasurePopup",
                                                                               countermeasurePopup);
}

void LoadoutPopupView::DisplayConsumable(const Consumable* consumable, const RemoteConfigCollection& configs) {
    using Dravo::LocalizationManager;
    const ConsumableDisplayInfo* info = consumable ? consumable->consumableDisplayInfo.get() : nullptr;
    itemNameText->SetText(info ? info->GetNameLocalized(Dravo::LocalizationPreprocess::AllUpperCase) : "");
    itemDescriptionText->SetText(info ? info->GetDescriptionLocalized() : "");
    const bool tiered = consumable && consumable->tier > 0;
    tierText->SetText(tiered ? LocalizationManager::GetLocalizedString("tierX", consumable->tier) : "");
    statsText->SetText(consumable ? ItemUtils::GetConsumableStatText(*consumable, configs) : "");
    // For a real item, the caller sets the availability afterwards, since it depends on the cache
    // and not on the item alone.
    if (!consumable) SetAvailability(Availability::Unavailable);
}

// Unavailable hides both the button and the mark.
void LoadoutPopupView::SetAvailability(Availability availability) {
    selectButton->Owner().SetActive(availability == Availability::Available);
    selected->SetActive(availability == Availability::Selected);
}

LoadoutViewController::LoadoutViewController(const ScreenServices& services) : ScreenServices(services) {
    // Countermeasures have a limit of their own; the other two kinds share one.
    view->countermeasureLoadout->SetSlotCount(MetagameConsumablesCache::MaxCountermeasureLoadoutAmount);
    view->missileLoadout->SetSlotCount(MetagameConsumablesCache::MaxLoadoutAmount);
    view->enhancementLoadout->SetSlotCount(MetagameConsumablesCache::MaxLoadoutAmount);
}

// Pairs each panel with its kind for the loops below. The view keeps ownership of the panels, and
// the pointers are used only while looping.
std::array<std::pair<LoadoutView*, ConsumableType>, 3> LoadoutViewController::Panels() const {
    return {{{view->missileLoadout.Get(), Type::Missile},
             {view->enhancementLoadout.Get(), Type::Enhancement},
             {view->countermeasureLoadout.Get(), Type::Countermeasure}}};
}

void LoadoutViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->selectButton->OnClick.Subscribe([this] { HandleSelectClicked(); });
    for (auto [panel, type] : Panels()) {
        panel->SetTitle(Dravo::LocalizationManager::GetLocalizedString(TitleKeyOf(type)));
        subscriptions += panel->OnSlotClicked.Subscribe([this, type = type](size_t index) {
            ShowItems(type, index);
            FeedbackManager::PlayGeneralButton();
        });
        subscriptions += panel->OnSlotRemoveClicked.Subscribe([this, type = type](size_t index) {
            // The removal comes first because ShowItems needs the shortened loadout. Removing slot
            // 0 of three items leaves two, so slot 2 is selected next.
            caches.consumables->RemoveFromLoadout(type, index);
            // The following items have moved up by one slot. Select the first empty slot, so that none of them is
            // replaced.
            ShowItems(type, caches.consumables->GetLoadout(type).size());
            AudioManager::SendAudioEvent(AudioEvents::ScreenClose);
        });
    }
    subscriptions +=
        caches.consumables->AddCacheObserverCallback([this](const auto&) { HandleConsumablesCacheUpdated(); });
    // Has no effect as long as no grid item is selected.
    ScrollToItem();
}

// The grid comes first, because a change of kind selects its first item, which the slot's own item
// then has to override. For an empty slot, the grid's selection stays.
void LoadoutViewController::ShowItems(Type type, size_t slotIndex) {
    SetupGrid(type);
    const std::string id = caches.consumables->GetLoadoutItem(type, slotIndex);
    if (id.empty()) {
        // Loadouts have no gaps, so a click on any empty slot selects the first one. With one item
        // equipped, a click on slot 3 selects slot 1.
        slotIndex = caches.consumables->GetLoadout(type).size();
    } else if (const Consumable* item = collections.consumables.GetById(id)) {
        SelectInventorySlot(item);
        // The item may have no tile, since SetupGrid leaves out tiered items that the player has
        // run out of.
        if (LoadoutSlotView* slot = inventorySlots.GetItemView(id)) slot->Owner().GetOrAdd<FirstFocus>();
    }
    SelectLoadoutSlot(slotIndex);
    ScrollToItem();
    OnViewUpdated();
}

void LoadoutViewController::SetupGrid(Type type) {
    // Another slot of the same kind keeps the existing tiles and the selected item.
    if (type == consumableType) return;
    view->SetTitle(CapitalText(TitleKeyOf(type)));
    inventorySlots.Clear();
    for (const Consumable* item : collections.consumables.GetConsumableListByType(type)) {
        const int amount = caches.consumables->GetAmount(item->id);
        // Items with a tier are listed only if owned. Those of tier 0 are listed even with an
        // amount of 0, but dimmed.
        if (amount < 1 && item->tier > 0) continue;
        LoadoutSlotView& slot = inventorySlots.Create(*view->slotPrefab, *view->grid, [this, item] {
            SelectInventorySlot(item);
            FeedbackManager::PlayGeneralButton();
        });
        // No maximum is passed, so the grid shows the full amount owned, while the panels cap it
        // at the limit per match.
        slot.SetConsumable(*item, amount);
        slot.SetAlpha(amount == 0 ? LoadoutSlotView::AlphaInactive : LoadoutSlotView::AlphaActive);
        inventorySlots.Add(*item, slot);
    }
    consumableType = type;
    // In an empty grid, SelectInventorySlot returns before it sets an id. Without this line, the
    // id of the previous kind's item would remain and could still be equipped.
    consumableId.clear();
    SelectInventorySlot(inventorySlots.Entries().empty() ? nullptr : inventorySlots.Entries()[0].consumable);
}

void LoadoutViewController::SelectInventorySlot(const Consumable* consumable) {
    view->DisplayConsumable(consumable, configs);
    if (!consumable) return;
    // Has to be set before ResetAvailability, which looks up the item by this id.
    consumableId = consumable->id;
    inventorySlots.ShowSelected(consumable);
    ResetAvailability();
    OnViewUpdated();
}

void LoadoutViewController::ScrollToItem() {
    LoadoutSlotView* slot = inventorySlots.GetItemView(consumableId);
    const auto* control = slot ? slot->Owner().GetInChildren<Engine::Control>() : nullptr;
    if (!control) return;
    // SetupGrid may have created the tiles just before, so the layout is brought up to date first
    // to give the control its final position.
    Engine::LayOutNow(view->Owner());
    KeyNavigation::ScrollIntoView(*control);
}

void LoadoutViewController::ResetAvailability() {
    using enum LoadoutPopupView::Availability;
    // Being equipped is checked first, so an equipped item shows the mark instead of the button
    // even if the player owns more of it.
    view->SetAvailability(caches.consumables->IsItemAlreadySelected(consumableId) ? Selected
                          : caches.consumables->GetAmount(consumableId) > 0       ? Available
                                                                                  : Unavailable);
}

// Clearing all panels first keeps the highlight to one slot across the three kinds. The panels of
// the other kinds are dimmed.
void LoadoutViewController::SelectLoadoutSlot(size_t slotIndex) {
    loadoutSlotIndex = slotIndex;
    for (auto [panel, type] : Panels()) {
        panel->DeselectAll();
        panel->SetAlpha(type == consumableType ? LoadoutSlotView::AlphaActive : LoadoutSlotView::AlphaInactive);
        if (type == consumableType) panel->SelectSlot(slotIndex);
    }
}

void LoadoutViewController::HandleSelectClicked() {
    const Consumable* item = collections.consumables.GetById(consumableId);
    if (!item) return;
    EquipConsumable(*caches.consumables, *item, loadoutSlotIndex);
    // Moving on to the first empty slot lets the player equip several items in a row without
    // replacing the last one. After a second item is equipped, slot 2 is selected. In a full
    // loadout, the selection stays, and the next item goes into the same slot.
    if (!caches.consumables->IsLoadoutFull(consumableType)) {
        SelectLoadoutSlot(caches.consumables->GetLoadout(consumableType).size());
    }
    FeedbackManager::PlayConfirmButton();
}

void LoadoutViewController::HandleConsumablesCacheUpdated() {
    // The selected item may just have been equipped or removed, which swaps the button and the
    // mark.
    ResetAvailability();
    for (auto [panel, type] : Panels()) panel->ShowLoadout(type, *this);
}

}  // namespace Stratolance
