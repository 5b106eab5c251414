/*
 * Shows a running delivery together with the items that can shorten it and, for a lootbox, a row
 * that offers a video. A Setup call finds the delivery, stores its id and builds the item rows;
 * Present then subscribes to the two caches that drive everything else. Changes to the consumables
 * refresh the amounts, while changes to the pending deliveries refresh the countdown and the video
 * row, or close the popup. Activating an item only sends a request, so its effect becomes visible
 * through those cache updates.
 */
#include "screens/inventory/MetaItemShortcutPopupViewController.h"

#include "analytics/AnalyticsEvent.h"
#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/preferences/Settings.h"
#include "data/GameCollections.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/items/MetaItemsData.h"
#include "data/store/AdsData.h"
#include "libs/localization/CapitalText.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/consumables/MetagameMetaItemRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/economy/use_ads_time_skip.pb.h"
#include "screens/common/ItemUtils.h"

namespace Stratolance {

const Engine::RegisterComponents<MetaItemCellView, AdItemCellView, MetaItemShortcutPopupView> registered;

static constexpr const char* LootboxAdPlacement = "LootboxAdPlacement";

void MetaItemCellView::Describe(Engine::Fields& fields) {
    fields("canvasGroup", canvasGroup)("itemView", itemView)("itemNameText", itemNameText);
    fields("itemDescriptionText", itemDescriptionText)("activateButton", activateButton);
}

void MetaItemCellView::OnCreate() {
    // Added once per row and reading itemId at the time of the click, so SetupWithItem can run
    // again and again without stacking handlers or reporting an old item.
    activateButton->OnClick.Add([this] { OnActivate(itemId); });
}

void MetaItemCellView::SetupWithItem(const Consumable& consumable, int amount) {
    itemId = consumable.id;
    // An item that the player has run out of stays listed but dimmed. Its button still works, so
    // HandleActivation has to check the amount itself.
    canvasGroup->SetAlpha(amount < 1 ? LoadoutSlotView::AlphaInactive : LoadoutSlotView::AlphaActive);
    itemView->SetConsumable(consumable, amount);
    itemView->MakePicture();
    itemNameText->SetText(consumable.consumableDisplayInfo->DisplayName());
    itemDescriptionText->SetText(consumable.consumableDisplayInfo->GetShortDescriptionLocalized());
}

void AdItemCellView::Describe(Engine::Fields& fields) {
    fields("amountText", amountText)("itemNameText", itemNameText)("itemDescriptionText", itemDescriptionText);
    fields("activateButton", activateButton);
}

void AdItemCellView::OnCreate() {
    activateButton->OnClick.Add([this] { OnActivate(); });
}

void AdItemCellView::SetupAdItem(int amount, int minutesToSkip) {
    amountText->SetText(LoadoutSlotView::FormatAmount(amount, "x"));
    itemNameText->SetText(CapitalText("lootboxAdItemTitle", minutesToSkip));
    itemDescriptionText->SetText(
        Dravo::LocalizationManager::GetLocalizedString("lootboxAdItemDescription", minutesToSkip));
}

void MetaItemShortcutPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("deliveryText", deliveryText);
    fields("deliveryStatusView", deliveryStatusView)("itemListContainer", itemListContainer);
    fields("itemCellPrefab", itemCellPrefab)("adItemCellPrefab", adItemCellPrefab);
}

void MetaItemShortcutPopupViewController::SetupWithChest(LootboxQuality quality) {
    metaItemType = MetaItemConfig::SkipLootboxTimeType;
    // Kept for the ads config, which looks up by quality how much time one video saves.
    lootboxQuality = quality.Id();
    if (const auto* delivery = caches.pendingDeliveries->GetLootboxPendingDelivery()) deliveryId = delivery->itemId;
    if (const Lootbox* looks = collections.lootboxes.GetById(quality.Id())) {
        view->deliveryText->SetText(looks->GetBoxLocalizedName());
        deliveryPicture = looks->Icon();
    }
    // Must come after metaItemType is set, because the rows are chosen by it.
    BuildItems();
}

void MetaItemShortcutPopupViewController::SetupWithUpgrade(const std::string& aircraftId) {
    metaItemType = MetaItemConfig::SkipUpgradeTimeType;
    const auto* delivery = caches.pendingDeliveries->GetAircraftPendingDelivery(aircraftId);
    if (delivery) deliveryId = delivery->itemId;
    // The delivery's item id identifies the upgrade as well: the description is made from it, and
    // FromId below gets the aircraft part for the picture out of it.
    view->deliveryText->SetText(ItemUtils::DescribeUpgrade(deliveryId, configs));
    if (const auto upgrade = AircraftUpgradeInfo::FromId(deliveryId)) {
        deliveryPicture = AircraftData::GetAircraftPartImage(upgrade->aircraftPart);
    }
    BuildItems();
}

void MetaItemShortcutPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    // Goes through Back rather than Close, so that a delivery that becomes claimable during a
    // video doesn't close the popup under it.
    subscriptions += view->deliveryStatusView->OnDeliveryClaimable.Subscribe([this] { Back(); });
    subscriptions += caches.consumables->AddCacheObserverCallback([this](const auto&) { RefreshItems(); }, true);
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback([this](const auto&) {
        // The order matters: RefreshDelivery may close the popup, and RefreshAdItem then sees
        // IsClosing and neither builds a video row nor sends its analytics event.
        RefreshDelivery();
        RefreshAdItem();
    });
}

void MetaItemShortcutPopupViewController::Back() {
    // A refusal during a video is made up for afterwards: the placement's last callback clears the
    // flag and runs RefreshDelivery, which comes back here if the delivery is over.
    if (!watching) Close();
}

// Creates one row for each configured item of the current type, in the order of the config. It
// appends without clearing, so calling a Setup function twice would list the items twice.
void MetaItemShortcutPopupViewController::BuildItems() {
    for (const MetaItemConfig* metaItem : configs.MetaItems().GetByItemType(metaItemType)) {
        const Consumable* item = collections.consumables.GetById(metaItem->id);
        // An id that is in the remote config but not in the game's item collection gets no row.
        if (!item) continue;
        MetaItemCellView& cell = AddRow(*view->itemCellPrefab, view->itemListContainer->Owner());
        cell.SetupWithItem(*item, caches.consumables->GetAmount(item->id));
        subscriptions += cell.OnActivate.Subscribe([this](const std::string& itemId) { HandleActivation(itemId); });
        itemViewList.push_back(&cell);
    }
}

void MetaItemShortcutPopupViewController::RefreshItems() {
    // Updates the existing rows in place instead of rebuilding them. An item whose amount falls to
    // 0 therefore keeps its position and is only dimmed.
    for (MetaItemCellView* cell : itemViewList) {
        const Consumable* item = collections.consumables.GetById(cell->ItemId());
        if (item) cell->SetupWithItem(*item, caches.consumables->GetAmount(item->id));
    }
}

void MetaItemShortcutPopupViewController::RefreshDelivery() {
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(deliveryId);
    // The delivery counts as over if it has left the cache, is marked claimable, or has no time
    // remaining even though the cache doesn't mark it claimable yet.
    if (!delivery || delivery->isClaimable || delivery->TimeRemaining() <= Engine::TimeSpan()) return Back();
    view->deliveryStatusView->Setup(delivery, deliveryPicture);
}

void MetaItemShortcutPopupViewController::HandleActivation(const std::string& itemId) {
    // Comes first, so a click that the cooldown rejects has no sound and no request.
    if (!cooldown.LetsThrough()) return;
    FeedbackManager::PlayConfirmButton();
    const MetaItemConfig* item = configs.MetaItems().GetById(itemId);
    if (!item || IsClosing() || caches.consumables->GetAmount(itemId) < 1) return;
    // The player owns the item but can't use it in their current state: explain why and send
    // nothing, so the item isn't spent.
    if (!item->CanBeActivated(*caches.playerState)) {
        return PresentViewController(factory.CreateItemActivationErrorPopup(itemId));
    }
    requestors->metaItems->ActivateItem(itemId, "Inventory", ItemUtils::BuildMetadataArgs(*item, caches));
}

// Skipping time with videos

void MetaItemShortcutPopupViewController::RefreshAdItem() {
    // Upgrades stop here, so only lootboxes get a video row.
    if (metaItemType != MetaItemConfig::SkipLootboxTimeType || IsClosing()) return;
    // While there is no row, each delivery update tries to build one, so the offer can still
    // appear later, for example once a video has become available.
    if (!adItem) return BuildAdItem();
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(deliveryId);
    if (delivery && delivery->amountOfAdsSkip > 0) {
        adItem->SetupAdItem(delivery->amountOfAdsSkip,
                            configs.AdsData().GetMinutesToSkipByLootboxQuality(lootboxQuality));
    } else {
        // Hidden before it is destroyed, so the row is out of sight whenever the destruction takes
        // effect. Clearing adItem afterwards sends the next update back to BuildAdItem.
        adItem->Owner().SetActive(false);
        adItem->Owner().Destroy();
        adItem = nullptr;
    }
}

// Returns the first reason that applies, from the general to the momentary: config, then the
// delivery's remaining videos, then whether a video is available. With ads enabled, 0 videos left
// and none available, the result is "ads_limit_reached". Needs placement to exist, since the last
// check dereferences it.
const char* MetaItemShortcutPopupViewController::ReasonToHideAds() const {
    const AdsData& settings = configs.AdsData();
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(deliveryId);
    if (!settings.Config().enabled || !settings.GetAdsLimitByPlacement(LootboxAdPlacement).enabled ||
        settings.GetMinutesToSkipByLootboxQuality(lootboxQuality) == 0)
        return "ads_disabled";
    if (!delivery || delivery->amountOfAdsSkip < 1) return "ads_limit_reached";
    if (!ads || !ads->HasVideoAvailable(*placement)) return "no_available_ads";
    return "";
}

void MetaItemShortcutPopupViewController::BuildAdItem() {
    // Created on the first attempt and reused by later ones. It must exist before ReasonToHideAds
    // runs.
    if (!placement) {
        placement = std::make_unique<AdPlacement>(
            factory, *this, LootboxAdPlacement,
            [this](std::function<void()> onFailure) { SkipTimeWithAds(std::move(onFailure)); },
            [this] {
                watching = false;
                // Restores the player's own setting instead of switching the music on, since they
                // may have it turned off.
                AudioManager::SetMusicEnabled(Settings::MusicOn.Get());
                // Catches up on a delivery that ended during the video, when Back refused to
                // close.
                RefreshDelivery();
            });
    }
    const std::string reason = ReasonToHideAds();
    // Sent before the early return, so that the cases without an offer are recorded too, along
    // with their reason.
    AnalyticsEvent("lootboxOpeningPopupShown")("showedSkipWithAdsOption", reason.empty())("reasonToHideAds", reason)(
        "lootboxId", deliveryId)
        .Send();
    if (!reason.empty()) return;
    MakeVideoEvent("ads:view-opportunity")("placement", LootboxAdPlacement).Send();
    adItem = &AddRow(*view->adItemCellPrefab, view->itemListContainer->Owner());
    adItem->Owner().SetAsFirstSibling();
    subscriptions += adItem->OnActivate.Subscribe([this] { HandleAdActivation(); });
    // Fills in the new row. adItem is set by now, so this call takes the update branch and doesn't
    // come back to BuildAdItem.
    RefreshAdItem();
}

void MetaItemShortcutPopupViewController::HandleAdActivation() {
    FeedbackManager::PlayConfirmButton();
    if (IsClosing() || watching) return;
    // The flag and the music change before the video starts, so the closing callback can undo both
    // even if it runs during ShowVideo. ads can't be null when the row is built, because
    // ReasonToHideAds rules that out.
    watching = true;
    AudioManager::SetMusicEnabled(false);
    ads->ShowVideo(*placement);
}

void MetaItemShortcutPopupViewController::SkipTimeWithAds(std::function<void()> onFailure) {
    const int64_t* seconds = configs.AdsData().Config().timeToSkipPerLootboxQuality.Find(lootboxQuality);
    const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(deliveryId);
    if (!delivery || !seconds) return;
    // Failure is reported only while the popup exists. The success path below isn't bound to it
    // and therefore captures copies of the id and the times rather than this or the delivery
    // pointer.
    const std::function<void()> failed = WhileAlive(std::move(onFailure));
    // The player may have closed the popup by then, but the video counts.
    auto answered = [failed, id = deliveryId, deliveries = Engine::Ref(&*caches.pendingDeliveries),
                     before = delivery->deliverTimeInSeconds,
                     reduced = *seconds](const protos::AdsTimeSkipResult& result) {
        // An answer can arrive and still carry a refusal, which is handled like a request that
        // failed.
        if (!result.success()) return failed();
        AnalyticsEvent("lootboxTimeReductionAdWatched")("openingTimeBefore", before)("timeReduced", reduced)(
            "lootboxId", id)
            .Send();
        // The cache is tested first because the answer can come long after the request.
        if (deliveries) deliveries->RunAdSkipTime(int(reduced));
    };
    requestors->lootbox->SkipTimeWithAds(deliveryId, std::move(answered), [failed](const MetagameError&) { failed(); });
}

}  // namespace Stratolance
