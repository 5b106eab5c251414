/*
 * Fills the inventory's grid, details and loadouts from the player's caches and reacts to what the
 * player taps. A tab change or a cache update leads to UpdateGrid, which rebuilds the tiles and
 * ends in SelectItem, which then updates the details, the loadout marks and the buttons. These
 * steps read consumableType, currentSelectedItem and paintedAircraftId, so those must be set
 * before anything is drawn. Shards take a side path: they have tiles but no entries, and their
 * selection is kept in currentSelectedShardCurrency.
 */
#include "screens/inventory/InventoryViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/items/LootboxData.h"
#include "data/items/MetaItemsData.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"
#include "metagame/purchases/Discounts.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/ItemUtils.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/inventory/UpgradeItemViewController.h"
#include "screens/workshop/WorkshopViewController.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {

using Dravo::LocalizationManager;

// Connects everything first and opens the first tab last, so that the tab is drawn with the slot
// counts and the toggle state in place.
void InventoryViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += view->OnTabChanged.Subscribe([this](ConsumableType type) { HandleTabChanged(type); });
    // One handler is enough for these buttons, since it chooses by consumableType.
    // SetupExclusiveViews shows at most one of them at a time.
    for (auto& button : {view->getInStoreButton, view->seeInHangarButton, view->currencyUpgradesButton}) {
        subscriptions += button->OnClick.Subscribe([this] { HandleStoreButtonClicked(); });
    }
    subscriptions += view->activateItemButton->OnClick.Subscribe([this] { HandleActivateButtonClicked(); });
    subscriptions += view->upgradeItemButton->OnClick.Subscribe([this] { HandleUpgradeItemClicked(); });
    subscriptions +=
        view->showUnownedItemsToggle->OnValueChanged.Subscribe([this](bool on) { SetShowUnownedItems(on); });
    subscriptions += view->infoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateShardInfoPopupViewController()); });

    // The generic parameter lets one lambda observe caches of different kinds. Both calls end by
    // marking the selected item's slot, so their order doesn't affect the marks.
    const auto refresh = [this](const auto&) {
        SetupLoadouts();
        UpdateGrid();
    };
    subscriptions += caches.consumables->AddCacheObserverCallback(refresh, true);
    subscriptions += caches.decals->AddCacheObserverCallback(refresh, true);
    subscriptions += caches.paintJobs->AddCacheObserverCallback(refresh, true);
    // The shop can be opened on top of this screen. It may sell an aircraft of a higher tier, or shards.
    subscriptions += caches.aircrafts->AddCacheObserverCallback(refresh, true);
    subscriptions += caches.player->AddCacheObserverCallback(
        [this](const auto&) {
            // The shard tab is there only while the player has currencies.
            view->EnableTabButton(ConsumableType::Shard, !caches.player->PlayerCurrencies().empty());
            // Only the shard grid shows amounts from this cache. On other tabs the player's tier
            // and rewards affect just the buttons and panels, so the tiles can stay as they are.
            consumableType == ConsumableType::Shard ? UpdateGrid() : SetupExclusiveViews();
        },
        true);
    // A time skip can only be used while a delivery is running.
    subscriptions +=
        caches.pendingDeliveries->AddCacheObserverCallback([this](const auto&) { SetupExclusiveViews(); }, true);

    // SetupLoadouts fills only as many decal slots as exist, so the counts have to be set before
    // the first tab is drawn.
    view->countermeasureLoadout->SetSlotCount(MetagameConsumablesCache::MaxCountermeasureLoadoutAmount);
    view->missileLoadout->SetSlotCount(MetagameConsumablesCache::MaxLoadoutAmount);
    view->enhancementLoadout->SetSlotCount(MetagameConsumablesCache::MaxLoadoutAmount);
    view->decalLoadout->SetSlotCount(size_t(configs.Decals().MaxEquipped()));
    SubscribeLoadout(*view->missileLoadout, ConsumableType::Missile);
    SubscribeLoadout(*view->countermeasureLoadout, ConsumableType::Countermeasure);
    SubscribeLoadout(*view->enhancementLoadout, ConsumableType::Enhancement);
    subscriptions +=
        view->decalLoadout->OnSlotClicked.Subscribe([this](size_t index) { HandleDecalSlotClicked(index); });
    subscriptions += view->decalLoadout->OnSlotRemoveClicked.Subscribe(
        [this](size_t index) { HandleDecalSlotRemoveClicked(index); });

    showUnownedItems = EnvPlayerPrefs::ShowUnownedItems.Get();
    // Setting the toggle without notice keeps it from calling SetShowUnownedItems, which would
    // save the value just read and rebuild the grid.
    view->showUnownedItemsToggle->SetIsOnWithoutNotice(showUnownedItems);
    view->EnableTabButton(ConsumableType::Shard, !caches.player->PlayerCurrencies().empty());
    ForceTabSelection(ConsumableType::Missile);
}

void InventoryViewController::SetShowUnownedItems(bool value) {
    showUnownedItems = value;
    EnvPlayerPrefs::ShowUnownedItems = value;
    // The toggle already has this value if the player tapped it. For other callers this brings it
    // in line without raising its event, which would lead back here.
    view->showUnownedItemsToggle->SetIsOnWithoutNotice(value);
    UpdateGrid();
}

void InventoryViewController::HandleTabChanged(ConsumableType type) {
    // Tapping the open tab again keeps its selection and scroll position.
    if (type == consumableType) return;
    // This must come before the calls below, because UpdateGrid and SetupLoadouts read the type
    // from the field.
    consumableType = type;
    ChangeViewTitle(TitleKeyOf(type));
    view->infoButton->Owner().SetActive(type == ConsumableType::Shard);
    // Leftover movement from the previous tab would carry the new grid away from the position set
    // next.
    view->grid->StopMovement();
    view->grid->SetVerticalPosition(1);
    // The grid comes first, since it moves the selection to an item of the new tab. SetupLoadouts
    // then marks that item's slot.
    UpdateGrid();
    SetupLoadouts();
}

std::string InventoryViewController::ShortAircraftName(std::string_view aircraftId) const {
    return CustomizationUtils::GetShortAircraftName(configs, aircraftId);
}

// The grid

void InventoryViewController::UpdateGrid() {
    // The tiles are rebuilt from nothing on every change, so no pointer to a tile may be kept
    // across this call. The selection survives because it is held as an item and an aircraft id,
    // not as a tile.
    inventorySlots.Clear();
    switch (consumableType) {
        case ConsumableType::PaintJob:
            AddPaintJobs();
            break;
        case ConsumableType::Decal:
            AddDecals();
            break;
        case ConsumableType::Shard:
            UpdateCurrenciesGrid();
            break;
        default:
            AddItems();
    }
    view->SetEmptyTextVisibility(inventorySlots.IsEmpty());
    // Shards create tiles without entries. Their grid therefore isn't empty, yet there is no
    // consumable to select, and null is passed. On other tabs the old selection is tried again,
    // and SelectItem replaces it if its tile is gone.
    SelectItem(inventorySlots.Entries().empty() ? nullptr : currentSelectedItem, paintedAircraftId);
}

void InventoryViewController::AddItems() {
    const MetagameConsumablesCache& consumables = *caches.consumables;
    const auto& loadout = consumables.GetLoadout(consumableType);
    for (const Consumable* item : collections.consumables.GetConsumableListByType(consumableType)) {
        const int amount = consumables.GetAmount(item->id);
        // Hidden items stay out even if the player owns some. Items with an amount of 0 appear
        // only while the toggle is on.
        if (item->consumableDisplayInfo->HideInInventory() || (amount == 0 && !showUnownedItems)) continue;
        const bool equipped = std::ranges::count(loadout, item->id) > 0;
        LoadoutSlotView& slot = inventorySlots.Create(*view->slotPrefab, *view->grid, [this, item] {
            FeedbackManager::PlayGeneralButton();
            SelectItem(item);
        });
        slot.SetConsumable(*item, amount);
        slot.SetSelectedIconVisibility(equipped);
        // Both unowned and equipped items are dimmed, and the icon tells them apart. With 3 owned
        // and one in the loadout, the tile is dimmed with the icon. With 0 owned and none
        // equipped, it is dimmed without it.
        slot.SetAlpha(amount == 0 || equipped ? LoadoutSlotView::AlphaInactive : LoadoutSlotView::AlphaActive);
        inventorySlots.Add(*item, slot);
    }
}

void InventoryViewController::AddDecals() {
    for (const Consumable* item : collections.consumables.GetConsumableListByType(ConsumableType::Decal)) {
        const int stock = caches.consumables->GetAmount(item->id);
        const MetagameDecal* decal = caches.decals->GetDecalById(item->id);
        // A decal stays listed while it has stock or a running activation. With a stock of 0 it
        // remains until the running one expires, so the player can still move or remove it.
        if (stock < 1 && (!decal || decal->IsExpired())) continue;
        CustomizationSlotView& slot = inventorySlots.Create(*view->customizationSlotPrefab, *view->grid, [this, item] {
            FeedbackManager::PlayGeneralButton();
            SelectItem(item);
        });
        slot.SetConsumable(*item, stock);
        const std::string aircraftName = decal ? ShortAircraftName(decal->aircraftId) : "";
        // Once a decal has a record, the stock moves into the aircraft label, as in "2" followed
        // by the colored name. The plain amount is hidden so that it doesn't appear twice.
        slot.SetAmountVisibility(!decal);
        slot.SetAircraftName(decal != nullptr, Engine::Format("{0} <color=#87E7FF>{1}</color>", stock, aircraftName));
        slot.SetAlpha(decal && decal->selected ? LoadoutSlotView::AlphaInactive : LoadoutSlotView::AlphaActive);
        // This icon marks a decal whose time is running although no aircraft wears it. The
        // selected icon below needs an applied decal, so the two are never shown together.
        slot.SetRollingIconVisibility(decal && !decal->IsExpired() && !decal->IsApplied());
        slot.SetSelectedIconVisibility(decal && decal->IsApplied());
        inventorySlots.Add(*item, slot);
    }
}

void InventoryViewController::AddPaintJobs() {
    // The list holds only owned paint jobs, so the toggle for unowned items has no effect here.
    for (const MetagamePaintJob& paintJob : caches.paintJobs->OwnedPaintJobs()) {
        const Consumable* item = collections.consumables.GetById(paintJob.id);
        const PaintJob* looks = collections.paintJobs.GetPaintJobById(paintJob.id);
        // A paint job without matching data is logged and skipped, so that the others still
        // appear.
        if (!item || !looks) {
            Logger::LogError("Could not find consumable for item {0}", paintJob.id);
            continue;
        }
        CustomizationSlotView& slot = inventorySlots.Create(*view->customizationSlotPrefab, *view->grid,
                                                            [this, item, aircraftId = paintJob.aircraftId] {
                                                                FeedbackManager::PlayGeneralButton();
                                                                SelectItem(item, aircraftId);
                                                            });
        slot.SetItem(*looks, looks->ThumbnailReference(), ShortAircraftName(paintJob.aircraftId));
        slot.SetSelectedIconVisibility(paintJob.selected);
        slot.SetAlpha(paintJob.selected ? LoadoutSlotView::AlphaInactive : LoadoutSlotView::AlphaActive);
        // The aircraft is part of the key. Two entries with the same paint job id but different
        // aircraft stay separate, and a search by id alone doesn't find either of them.
        inventorySlots.Add(*item, slot, paintJob.aircraftId);
    }
}

void InventoryViewController::UpdateCurrenciesGrid() {
    for (auto& [currencyId, amount] : caches.player->CurrenciesByAmount()) {
        const Shard* shard = configs.Currencies().TryGetShard(currencyId);
        // The player's currencies also include ones that aren't shards. Those get no tile.
        if (!shard) continue;
        // Create needs the tap handler before the tile exists, so the handler gets a shared holder
        // that is filled in once Create has returned. Capturing the address of slot directly would
        // read it before it is set.
        const auto tapped = std::make_shared<ShardCurrencyView*>();
        ShardCurrencyView& slot = inventorySlots.Create(*view->shardCurrencyPrefab, *view->grid,
                                                        [this, tapped] { HandleShardCurrencyClicked(**tapped); });
        *tapped = &slot;
        // Add isn't called, because it takes a Consumable and a LoadoutSlotView. Entries therefore
        // stays empty on this tab, and HandleShardCurrencyClicked does the highlighting itself.
        slot.Setup({*shard, amount, configs}, BackgroundOf(*shard));
    }
}

std::string InventoryViewController::BackgroundOf(const Shard& shard) const {
    return collections.consumables.GetRarityBackground(Engine::EnumName(shard.rarity));
}

void InventoryViewController::HandleShardCurrencyClicked(ShardCurrencyView& slot) {
    // A second tap on the same shard does nothing and makes no sound.
    if (currentSelectedShardCurrency.Get() == &slot) return;
    // ShowSelected knows only entries, so the old highlight has to be cleared here before the
    // reference is replaced.
    if (currentSelectedShardCurrency) currentSelectedShardCurrency->SetActive(false);
    FeedbackManager::PlayGeneralButton();
    currentSelectedShardCurrency = &slot;
    slot.SetActive(true);
    view->DisplayShardCurrencyInfo(slot.ViewModel(), BackgroundOf(slot.ViewModel().shard));
}

// The selected item

void InventoryViewController::SelectItem(const Consumable* consumable, std::string aircraftId) {
    const auto& entries = inventorySlots.Entries();
    // If the wanted item has no tile, or none is wanted, the first entry is taken along with its
    // aircraft. This happens after a tab change, or when the last of an item is used up while
    // unowned items are hidden. With no entries, the item passed in is kept as it is.
    if (!entries.empty() && !(consumable && inventorySlots.Find(consumable->id, aircraftId))) {
        consumable = entries[0].consumable;
        aircraftId = entries[0].aircraftId;
    }
    currentSelectedItem = consumable;
    // The parameter is a copy because UpdateGrid passes this very field. It is set before
    // ShowSelected, which needs the aircraft to find the right paint job.
    paintedAircraftId = std::move(aircraftId);
    inventorySlots.ShowSelected(consumable, paintedAircraftId);
    const bool single = consumableType == ConsumableType::PaintJob;
    // Paint jobs aren't counted in the consumables cache, so a selected one is shown as 1 owned.
    view->DisplayConsumable(consumable, !consumable ? 0 : single ? 1 : caches.consumables->GetAmount(consumable->id));
    SelectItemInLoadout();
    // This must follow DisplayConsumable, because it replaces the description for cosmetics and
    // shards.
    SetupExclusiveViews();

    const CosmeticConfig* cosmetic = nullptr;
    if (consumable && configs.IsNewEconomyOn()) {
        if (consumableType == ConsumableType::PaintJob) cosmetic = configs.PaintJobs().GetById(consumable->id);
        if (consumableType == ConsumableType::Decal) cosmetic = configs.Decals().GetById(consumable->id);
    }
    // Star requirements apply only to cosmetics in the new economy. For everything else this is 0,
    // which hides the stars.
    const int fragments = cosmetic ? cosmetic->requiredStarFragmentsToEquip : 0;
    view->starTierView->Owner().SetActive(fragments > 0);
    view->starTierView->SetupWithFragments(fragments);
}

void InventoryViewController::SelectItemInLoadout() {
    const std::pair<LoadoutView*, ConsumableType> panels[] = {
        {view->missileLoadout.Get(), ConsumableType::Missile},
        {view->countermeasureLoadout.Get(), ConsumableType::Countermeasure},
        {view->enhancementLoadout.Get(), ConsumableType::Enhancement},
        {view->decalLoadout.Get(), ConsumableType::Decal}};
    for (auto [panel, type] : panels) {
        // Decals belong to the selected aircraft, while the other loadouts come from the
        // consumables cache by type.
        const auto loadout = type == ConsumableType::Decal ? GetDecalLoadout() : caches.consumables->GetLoadout(type);
        const auto place = std::ranges::find(loadout, currentSelectedItem ? currentSelectedItem->id : "");
        const bool isThere = type == consumableType && place != loadout.end();
        // The distance from the start is the slot's index. If the selected item is second in its
        // loadout, slot 1 is marked. Passing nullopt clears the mark, which also happens for
        // loadouts of other kinds.
        panel->SelectSlot(isThere ? std::optional(size_t(place - loadout.begin())) : std::nullopt);
        panel->SetAlpha(type == consumableType ? 1 : 0.55f);
        // Without a pointer, the way down from an item leads to the slots that take it.
        panel->Owner().GetOrAdd<NeverFirstFocus>().SetEnabled(type != consumableType);
    }
}

// Sets everything that depends on the open tab and the selected item. It doesn't touch the grid,
// so cache observers can call it alone when only the buttons or timers may have changed.
void InventoryViewController::SetupExclusiveViews() {
    const Consumable* item = currentSelectedItem;
    const ConsumableType type = consumableType;
    const bool cosmetic = type == ConsumableType::Decal || type == ConsumableType::PaintJob;
    const bool flies =
        type != ConsumableType::MetaItem && type != ConsumableType::PaintJob && type != ConsumableType::Shard;
    view->SetTierText(cosmetic ? "gradeX" : "tierX", item ? item->tier : 0);
    view->SetLoadoutTipText(flies ? LocalizationManager::GetLocalizedString("genericConsumableLoadoutTip") : "");
    const bool isPaint = item && type == ConsumableType::PaintJob;
    // On the paint job tab the store button appears only while nothing is selected. Otherwise the
    // hangar button takes its place.
    view->getInStoreButton->Owner().SetActive(flies || (type == ConsumableType::PaintJob && !isPaint));
    view->seeInHangarButton->Owner().SetActive(isPaint);
    view->currencyUpgradesButton->Owner().SetActive(type == ConsumableType::Shard);
    view->activateItemButton->Owner().SetActive(type == ConsumableType::MetaItem);
    view->showUnownedItemsToggle->Owner().SetActive(!cosmetic && type != ConsumableType::Shard);

    const MetagameDecal* decal =
        item && type == ConsumableType::Decal ? caches.decals->GetDecalById(item->id) : nullptr;
    if (decal && !decal->IsExpired()) {
        const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(decal->aircraftId);
        // A decal that was taken off keeps expiring, so its clock is still shown, with a dash in
        // place of the aircraft.
        view->DisplayEquippedOnPanel(decal->selected && aircraft ? aircraft->GetNameLocalized() : " - ",
                                     decal->expiresAt);
    } else {
        view->HideEquippedOnPanel();
    }
    // DisplayConsumable has already set the item's own description. Cosmetics replace it with a
    // text that is built with the help of the configs.
    if (item && cosmetic) {
        view->OverrideDescription(CustomizationUtils::GetConsumableDescription(*item->consumableDisplayInfo, configs));
    }
    // Explain what shards are for until the player selects one.
    if (type == ConsumableType::Shard && !currentSelectedShardCurrency) {
        view->OverrideDescription(LocalizationManager::GetLocalizedString("shardInfoMessage"));
    }
    // SetupDeliveryViews can show the panel but never hides it, so an effect of the previous item
    // must be hidden first.
    view->HideEffect();
    // The button works for any owned item, even one that can't be activated now.
    // HandleActivateButtonClicked then opens a popup about that instead of leaving the tap without
    // an answer.
    view->activateItemButton->SetInteractable(item && caches.consumables->GetAmount(item->id) > 0);
    if (item && type == ConsumableType::MetaItem) SetupDeliveryViews(*item);
    UpdateUpgradeItemButton();
    view->SetStatsText(item ? ItemUtils::GetConsumableStatText(*item, configs) : "");
}

// Shows what the selected item acts on, or its effect if that is already running. If neither
// applies, the panel stays hidden as the caller left it.
void InventoryViewController::SetupDeliveryViews(const Consumable& item) {
    const MetaItemConfig* metaItem = configs.MetaItems().GetById(item.id);
    if (!metaItem || !metaItem->CanBeActivated(*caches.playerState)) return;
    const MetagamePendingDelivery* lootbox = caches.pendingDeliveries->GetLootboxPendingDelivery();
    const std::string& aircraftId = caches.aircrafts->SelectedAircraftId();
    // Only the selected aircraft's upgrade counts, which is also the one that the time skip's
    // popup is set up with.
    const MetagamePendingDelivery* upgrade = caches.pendingDeliveries->GetAircraftPendingDelivery(aircraftId);
    if (metaItem->type == MetaItemConfig::SkipLootboxTimeType && lootbox) {
        const OwnedLootbox* box = caches.lootboxes->GetById(lootbox->itemId);
        // Either lookup can fail, for the owned box or for its looks. In that case no panel is
        // shown.
        const Lootbox* looks = box ? collections.lootboxes.GetById(box->quality.Id()) : nullptr;
        if (looks) view->DisplayEffect(looks->GetBoxLocalizedName(), lootbox->readyAt);
    } else if (metaItem->type == MetaItemConfig::SkipUpgradeTimeType && upgrade) {
        view->DisplayEffect(ItemUtils::DescribeUpgrade(upgrade->itemId, configs), upgrade->readyAt);
    } else if (metaItem->type == MetaItemConfig::UnlimitedEnergyType && caches.energy->HasUnlimitedEnergy()) {
        view->DisplayEffect(LocalizationManager::GetLocalizedString("effectRunning"),
                            caches.energy->UnlimitedEnergyUntil());
    } else if (metaItem->type == MetaItemConfig::RewardsMultiplierType && caches.player->HasRewardMultiplier()) {
        view->DisplayEffect(LocalizationManager::GetLocalizedString("effectRunning"),
                            caches.player->RewardsMultiplier().activeUntil);
    }
}

void InventoryViewController::UpdateUpgradeItemButton() {
    const Consumable* item = currentSelectedItem;
    const int playerTier = caches.player->Tier();
    const bool newEconomy = configs.IsNewEconomyOn();
    // In the old economy, items above the player's tier have no button at all. Items without a
    // tier or without a config never have one.
    const bool shown = item && item->tier > 0 && (newEconomy || playerTier >= item->tier) &&
                       configs.Consumables().GetById(item->id) && consumableType != ConsumableType::MetaItem;
    view->upgradeItemButton->Owner().SetActive(shown);
    if (!shown) return;
    // In the old economy an item at the player's own tier can't go higher yet. At player tier 3, a
    // tier 2 item can be upgraded, a tier 3 item shows the caption about a higher aircraft with
    // the number 4, and a tier 4 item has no button. An item with no further upgrade shows "maxed"
    // in either economy.
    const bool improvable = FindItemUpgrade(configs, item->id), allowed = newEconomy || item->tier != playerTier;
    view->upgradeItemButton->SetCaption(CapitalText(!improvable ? "maxed"
                                                    : allowed   ? "upgradeItem"
                                                                : "higherTierAircraftRequired",
                                                    playerTier + 1));
    // The caption can offer an upgrade while the button is disabled, because the player must also
    // own at least one of the item.
    const bool offered = improvable && allowed && caches.consumables->GetAmount(item->id) > 0;
    view->upgradeItemButton->SetInteractable(offered);
    // The yellow button's dark letters would be unreadable while it is disabled.
    view->upgradeItemButton->SetStyle(offered ? "button-yellow" : "button-plain");
}

// The loadouts

void InventoryViewController::SetupLoadouts() {
    view->missileLoadout->ShowLoadout(ConsumableType::Missile, *this);
    view->countermeasureLoadout->ShowLoadout(ConsumableType::Countermeasure, *this);
    view->enhancementLoadout->ShowLoadout(ConsumableType::Enhancement, *this);
    view->missileLoadout->SetTitle(TextUtils::GetIconMesh(TextUtils::IconMissileRound));
    view->countermeasureLoadout->SetTitle(TextUtils::GetIconMesh(TextUtils::IconCountermeasure));
    view->enhancementLoadout->SetTitle(TextUtils::GetIconMesh(TextUtils::IconEnhancement));
    view->decalLoadout->SetTitle(TextUtils::GetIconMesh(TextUtils::IconDecal) + " " +
                                 ShortAircraftName(caches.aircrafts->SelectedAircraftId()));
    // Emptying the slots first removes decals that were taken off or belong to the aircraft
    // selected before.
    view->decalLoadout->EmptyAll();
    const auto decals = GetDecalLoadout();
    const auto& slots = view->decalLoadout->Slots();
    for (size_t i = 0; i < std::min(decals.size(), slots.size()); ++i) {
        const Consumable* decal = collections.consumables.GetById(decals[i]);
        // The slot stays empty instead of being filled by the next decal. Slot clicks use the
        // index to look into GetDecalLoadout, so each decal must stay at its own position.
        if (!decal) continue;
        slots[i]->SetConsumable(*decal, 1);
        // The amount of 1 only fills the slot. A worn decal has no count to show.
        slots[i]->SetAmountVisibility(false);
    }
    SelectItemInLoadout();
}

// Buttons that open other screens

void InventoryViewController::HandleStoreButtonClicked() {
    switch (consumableType) {
        case ConsumableType::Missile:
            return HandleStoreCellClick(*this, *this, StoreCellType::Missiles);
        case ConsumableType::Countermeasure:
            return HandleStoreCellClick(*this, *this, StoreCellType::Countermeasures);
        case ConsumableType::Enhancement:
            return HandleStoreCellClick(*this, *this, StoreCellType::Lootboxes);
        case ConsumableType::Shard: {
            auto workshop = factory.CreateWorkshopViewController();
            if (currentSelectedShardCurrency) {
                const Shard& shard = currentSelectedShardCurrency->ViewModel().shard;
                // A generic shard belongs to no particular aircraft, so the workshop keeps its own
                // choice.
                if (!shard.IsGenericShard()) workshop->SetInitialAircraftId(shard.aircraftId);
            }
            return wireframe.PresentViewController(std::move(workshop));
        }
        case ConsumableType::PaintJob:
            return ShowPaintJobOnJet();
        case ConsumableType::Decal: {
            auto workshop = factory.CreateWorkshopViewController();
            // The reference is taken before the move, which leaves the pointer empty. ShowDecals
            // is called only once the workshop has been presented.
            WorkshopViewController& shown = *workshop;
            wireframe.PresentViewController(std::move(workshop));
            return shown.ShowDecals();
        }
        default:
            return HandleStoreCellClick(*this, *this, StoreCellType::Offers);
    }
}

/// Opens the workshop with the selected paint job. The workshop paints the selected aircraft, so this first selects the
/// aircraft that the paint job is for, until the player leaves the workshop. If they don't own that aircraft, the
/// workshop only shows it.
void InventoryViewController::ShowPaintJobOnJet() {
    // This is a copy because the selection may change below, and the old id is needed at the end
    // to return to it.
    const std::string flownAircraftId = caches.aircrafts->SelectedAircraftId();
    const std::string paintJobId = currentSelectedItem ? currentSelectedItem->id : "";
    // An empty id means that no aircraft is tied to the selection. It counts as owned, so the
    // current aircraft is kept.
    const bool hasJet = paintedAircraftId.empty() || caches.aircrafts->IsOwned(paintedAircraftId);
    if (hasJet && !paintedAircraftId.empty() && !caches.aircrafts->IsSelected(paintedAircraftId)) {
        requestors->aircraft->SelectAircraft(paintedAircraftId);
    }
    auto workshop = factory.CreateWorkshopViewController();
    if (!hasJet) workshop->SetInitialAircraftId(paintedAircraftId);
    WorkshopViewController& shown = *workshop;
    wireframe.PresentViewController(std::move(workshop));
    // Nothing was selected for an aircraft that the player doesn't own, so there is no paint job
    // to try on and no aircraft to return to.
    if (!hasJet) return;
    shown.ShowPaintJobs(paintJobId);
    // The return is needed only if the selection really moved. If the paint job is for the
    // aircraft already selected, both ids match and nothing is scheduled.
    if (!caches.aircrafts->IsSelected(flownAircraftId)) shown.ReturnToAircraft(flownAircraftId);
}

void InventoryViewController::HandleUpgradeItemClicked() {
    // An observer can rebuild the grid and leave nothing selected, so the item is checked at the
    // time of the tap.
    if (currentSelectedItem) PresentViewController(factory.CreateUpgradeItemViewController(*currentSelectedItem));
}

}  // namespace Stratolance
