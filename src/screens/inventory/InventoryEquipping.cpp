// What the player does with the selected inventory item: equipping, removing and using it.
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "data/items/MetaItemsData.h"
#include "engine/ui/Tween.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/decals/MetagameDecalRequestor.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/ItemUtils.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/inventory/MetaItemConfirmationPopupViewController.h"
#include "screens/inventory/MetaItemShortcutPopupViewController.h"

namespace Stratolance {

// Wires a loadout that is edited without asking the player. Decals have handlers of their own,
// because taking one off needs a confirmation. Each handler copies the type, so the same code
// serves several panels.
void InventoryViewController::SubscribeLoadout(LoadoutView& panel, ConsumableType type) {
    subscriptions += panel.OnSlotClicked.Subscribe([this, type](size_t index) { HandleSlotClicked(type, index); });
    subscriptions += panel.OnSlotRemoveClicked.Subscribe([this, type](size_t index) {
        FeedbackManager::PlayGeneralButton();
        caches.consumables->RemoveFromLoadout(type, index);
    });
}

void InventoryViewController::HandleSlotClicked(ConsumableType type, size_t index) {
    // The player tapped another kind's loadout: show the items that fit there first.
    if (type != consumableType) return ForceTabSelection(type);
    // The grid can show items that the player has none of, so having a selection isn't enough to
    // equip it.
    if (!currentSelectedItem || caches.consumables->GetAmount(currentSelectedItem->id) < 1) return;
    EquipConsumable(*caches.consumables, *currentSelectedItem, index);
    FeedbackManager::PlayGeneralButton();
}

// Decals

std::vector<std::string> InventoryViewController::GetDecalLoadout() const {
    return caches.decals->GetSelectedAndActiveDecals(caches.aircrafts->SelectedAircraftId());
}

// Works out what it takes to put the selected decal on the selected aircraft. The order of the
// checks matters, because each one relies on the earlier ones having ruled out their case.
void InventoryViewController::HandleDecalSlotClicked(size_t index) {
    if (consumableType != ConsumableType::Decal) return ForceTabSelection(ConsumableType::Decal);
    const MetagameAircraft* aircraft = caches.aircrafts->SelectedAircraft();
    const DecalConfig* config = currentSelectedItem ? configs.Decals().GetById(currentSelectedItem->id) : nullptr;
    if (!aircraft || !config) return;
    const MetagameDecal* decal = caches.decals->GetDecalById(config->id);
    if (decal && decal->IsApplied(aircraft->aircraftId)) return;
    // This comes before the removal below, so that the player isn't asked to give up a decal for
    // one that the aircraft can't wear.
    if (!AircraftHaveEnoughStarsToEquip(configs, *aircraft, *config)) {
        return PresentViewController(
            factory.CreateCustomizationNotAllowedErrorPopup(CustomizationNotAllowedReason::NotEnoughStars));
    }
    // The popups call back later, so the lambdas keep copies of the strings and look the decal up
    // again instead of holding a pointer into the cache.
    const std::string name = ShortAircraftName(aircraft->aircraftId), id = config->id;
    const auto select = [this, id] { requestors->decal->SelectDecal(id); };
    if (!caches.decals->AircraftHaveEmptyDecalSlot(aircraft->aircraftId)) {
        // With no slot free, the decal in the tapped slot has to go first. If two are worn and
        // index is 1, worn[1] is removed and this handler runs again, now with room. An index past
        // the worn decals does nothing.
        const auto worn = GetDecalLoadout();
        if (index >= worn.size()) return;
        return RemoveDecal(
            worn[index], WhileAlive([this, index] {
                // Starting over repeats all checks, because the selection or the caches may have
                // changed by then.
                view->StartRoutine(WaitUntilNoViewIsPresented([this, index] { HandleDecalSlotClicked(index); }));
            }));
    }
    // A decal on the selected aircraft has already returned above, so an applied one is on another
    // aircraft here.
    if (decal && decal->IsApplied()) {
        const auto swap = [this, id, index, select] {
            const MetagameDecal* now = caches.decals->GetDecalById(id);
            if (now && !now->IsExpired()) return select();
            // The decal expired while the player was asked. Using one from their stock needs another confirmation.
            view->StartRoutine(WaitUntilNoViewIsPresented([this, index] { HandleDecalSlotClicked(index); }));
        };
        return PresentViewController(
            factory.CreateConfirmDecalSwapPopup(ShortAircraftName(decal->aircraftId), name, swap));
    }
    // A decal that is still running costs no stock to wear, so it needs no confirmation.
    if (decal && !decal->IsExpired()) {
        FeedbackManager::PlayGeneralButton();
        return select();
    }
    // What is left is a decal that has expired or was never activated. Wearing it takes one from
    // stock, so the popup tells how long it will last, with the player's perks counted in.
    if (caches.consumables->GetAmount(id) < 1) return;
    const auto duration =
        Engine::TimeSpan::FromSeconds(double(ApplyExtensions(caches.player->Perks(), config->effectTime)));
    PresentViewController(
        factory.CreateConfirmDecalActivationPopup(name, FormatUtils::TimeSpanShort(duration), select));
}

void InventoryViewController::HandleDecalSlotRemoveClicked(size_t index) {
    const auto worn = GetDecalLoadout();
    if (index < worn.size()) RemoveDecal(worn[index], {});
}

// Asks first, and hands whenRemoved to the request instead of calling it here. It may be an empty
// function if nothing follows the removal.
void InventoryViewController::RemoveDecal(const std::string& decalId, std::function<void()> whenRemoved) {
    const DecalConfig* config = configs.Decals().GetById(decalId);
    if (!config) return;
    PresentViewController(factory.CreateConfirmDecalRemovalPopup(
        config->GetNameLocalized(), ShortAircraftName(caches.aircrafts->SelectedAircraftId()),
        [this, decalId, whenRemoved] { requestors->decal->UnselectDecal(decalId, whenRemoved); }));
}

// Items that are used on the account, such as time skips

void InventoryViewController::HandleActivateButtonClicked() {
    const Consumable* item = currentSelectedItem;
    const MetaItemConfig* metaItem = item ? configs.MetaItems().GetById(item->id) : nullptr;
    if (!metaItem || caches.consumables->GetAmount(item->id) == 0) return;
    if (!metaItem->CanBeActivated(*caches.playerState)) {
        return PresentViewController(factory.CreateItemActivationErrorPopup(item->id));
    }
    // Time skips aren't used up here. They open a popup that is set up with what they shorten: the
    // chest being delivered, or the selected aircraft for an upgrade.
    if (metaItem->type == MetaItemConfig::SkipLootboxTimeType) {
        const OwnedLootbox* box =
            caches.lootboxes->GetById(caches.pendingDeliveries->GetLootboxPendingDelivery()->itemId);
        if (!box) return;
        auto popup = factory.CreateMetaItemShortcutPopupViewController();
        popup->SetupWithChest(box->quality);
        return PresentViewController(std::move(popup));
    }
    if (metaItem->type == MetaItemConfig::SkipUpgradeTimeType) {
        auto popup = factory.CreateMetaItemShortcutPopupViewController();
        popup->SetupWithUpgrade(caches.aircrafts->SelectedAircraftId());
        return PresentViewController(std::move(popup));
    }
    HandleConfirmItemUsage(*item, *metaItem);
}

// The callback runs after this method has returned, so it copies the id and rarity. It holds
// metaItem by reference, so the caller must pass one that outlives the popup.
void InventoryViewController::HandleConfirmItemUsage(const Consumable& item, const MetaItemConfig& metaItem) {
    auto popup = factory.CreateMetaItemConfirmationPopupViewController();
    popup->SetupWithItem(item, [this, id = item.id, rarity = item.consumableDisplayInfo->Rarity(), &metaItem] {
        // Fuel may have refilled while the player was asked.
        if (!metaItem.CanBeActivated(*caches.playerState)) {
            return PresentWhenFree(factory.CreateItemActivationErrorPopup(id));
        }
        requestors->metaItems->ActivateItem(id, "Inventory", ItemUtils::BuildMetadataArgs(metaItem, caches));
        FeedbackManager::PlayConfirmButton();
        Engine::CallLater(*view, 0.2f, [this, id, rarity] {
            // UpdateGrid may have replaced the tiles during the delay, so the tile is looked up by
            // id. If the last item was used and unowned items are hidden, there is no tile and
            // nothing plays.
            if (LoadoutSlotView* slot = inventorySlots.GetItemView(id)) slot->PlayCollectFeedback(rarity);
        });
    });
    PresentViewController(std::move(popup));
}

}  // namespace Stratolance
