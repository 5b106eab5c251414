#include "screens/inventory/MetaItemShortcutPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/MetaItemsData.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/ItemUtils.h"

namespace Stratolance {

static const Engine::RegisterComponents<MetaItemCellView, MetaItemShortcutPopupView> metaItemShortcutRegistered;

void MetaItemCellView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("itemView", itemView)("itemNameText", itemNameText);
    fields("itemDescriptionText", itemDescriptionText)("activateButton", activateButton);
}

void MetaItemCellView::OnEnable() {
    click = activateButton->OnClick.Subscribe([this] { OnActivate(itemId); });
}

void MetaItemCellView::SetupWithItem(const Consumable& consumable, int amount) {
    itemId = consumable.id;
    canvasGroup->SetAlpha(amount < 1 ? LoadoutSlotView::AlphaInactive : LoadoutSlotView::AlphaActive);
    itemView->SetConsumable(consumable, amount);
    itemNameText->SetText(consumable.consumableDisplayInfo->DisplayName());
    itemDescriptionText->SetText(consumable.consumableDisplayInfo->GetShortDescriptionLocalized());
}

void MetaItemShortcutPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("deliveryImage", deliveryImage);
    fields("deliveryText", deliveryText)("deliveryTimer", deliveryTimer)("itemListContainer", itemListContainer);
    fields("itemCellPrefab", itemCellPrefab);
}

void MetaItemShortcutPopupViewController::SetupWithChest(LootboxQuality quality) {
    metaItemType = MetaItemConfig::SkipLootboxTimeType;
    if (const auto* delivery = caches.pendingDeliveries->GetLootboxPendingDelivery()) deliveryId = delivery->itemId;
    if (const Lootbox* looks = collections.lootboxes.GetById(quality.Id())) {
        view->deliveryText->SetText(looks->GetBoxLocalizedName());
        view->deliveryImage->SetPicture(looks->Icon());
    }
    BuildItems();
}

void MetaItemShortcutPopupViewController::SetupWithUpgrade(const std::string& aircraftId) {
    metaItemType = MetaItemConfig::SkipUpgradeTimeType;
    const auto* delivery = caches.pendingDeliveries->GetAircraftPendingDelivery(aircraftId);
    if (delivery) deliveryId = delivery->itemId;
    view->deliveryText->SetText(ItemUtils::DescribeUpgrade(deliveryId, configs));
    if (const auto upgrade = AircraftUpgradeInfo::FromId(deliveryId)) {
        view->deliveryImage->SetPicture(AircraftData::GetAircraftPartImage(upgrade->aircraftPart));
    }
    BuildItems();
}

void MetaItemShortcutPopupViewController::Present() {
    for (auto& button : {view->closeButton, view->backdrop}) {
        subscriptions += button->OnClick.Subscribe([this] { CloseView(); });
    }
    subscriptions += caches.consumables->AddCacheObserverCallback([this](const auto&) { RefreshItems(); }, true);
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback([this](const auto&) { RefreshDelivery(); });
}

void MetaItemShortcutPopupViewController::CloseView() {
    if (!std::exchange(closing, true)) view->Hide([this] { SelfDismiss(); });
}

void MetaItemShortcutPopupViewController::BuildItems() {
    for (const MetaItemConfig* metaItem : configs.MetaItems().GetByItemType(metaItemType)) {
        const Consumable* item = collections.consumables.GetById(metaItem->id);
        if (!item) continue;
        Engine::Entity& copy = view->itemCellPrefab->Owner().Clone(&view->itemListContainer->Owner());
        copy.SetActive(true);
        MetaItemCellView& cell = *copy.Get<MetaItemCellView>();
        cell.SetupWithItem(*item, caches.consumables->GetAmount(item->id));
        subscriptions += cell.OnActivate.Subscribe([this](const std::string& itemId) { HandleActivation(itemId); });
        itemViewList.push_back(&cell);
    }
}

void MetaItemShortcutPopupViewController::RefreshItems() {
    for (MetaItemCellView* cell : itemViewList) {
        const Consumable* item = collections.consumables.GetById(cell->ItemId());
        if (item) cell->SetupWithItem(*item, caches.consumables->GetAmount(item->id));
    }
}

void MetaItemShortcutPopupViewController::RefreshDelivery() {
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(deliveryId);
    if (!delivery || delivery->isClaimable || delivery->TimeRemaining() <= Engine::TimeSpan()) return CloseView();
    view->deliveryTimer->SetupWithTimer(delivery->readyAt, [this] { CloseView(); });
}

void MetaItemShortcutPopupViewController::HandleActivation(const std::string& itemId) {
    FeedbackManager::PlayConfirmButton();
    const MetaItemConfig* item = configs.MetaItems().GetById(itemId);
    if (!item || !requestors || closing || caches.consumables->GetAmount(itemId) < 1) return;
    if (!item->CanBeActivated(*caches.playerState)) {
        return PresentViewController(factory.CreateItemActivationErrorPopup(itemId));
    }
    requestors->metaItems->ActivateItem(itemId, "Inventory", ItemUtils::BuildMetadataArgs(*item, caches));
}

}  // namespace Stratolance
