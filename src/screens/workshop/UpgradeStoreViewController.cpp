/*
 * Shows the part rows of the selected aircraft and carries each upgrade from purchase through
 * delivery to installation. Changes in the aircraft, delivery and player caches lead to Refresh,
 * which redraws the whole tab from those caches, so apart from the selected part and a few flags
 * no state is kept here. A tap on a row's action button goes through Act, which picks one of three
 * paths: buy the next level, receive the delivery that belongs to this part, or point to the part
 * that is being delivered. Requests to the server set a waiting flag that blocks further actions
 * until the answer arrives.
 */
#include "screens/workshop/UpgradeStoreViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/events/EventsData.h"
#include "data/game/ConstantsData.h"
#include "data/game/DivAduzData.h"
#include "data/items/MetaItemsData.h"
#include "engine/ui/Tween.h"
#include "libs/localization/CapitalText.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/deliveries/MetagameDeliveryRequestor.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/purchases/Discounts.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/EventUtils.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/inventory/MetaItemShortcutPopupViewController.h"
#include "screens/store/DivAduzPopupViewController.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<UpgradePartRow, UpgradeStoreView> registered;
constexpr uint32_t UpgradeClaimedSound = AudioEvents::UpgradeClaimed;

}  // namespace

void UpgradePartRow::Describe(Engine::Fields& fields) {
    fields("partImage", partImage)("selectedImage", selectedImage)("partNameText", partNameText)(
        "levelText", levelText)("levelBar", levelBar);
    fields("selectButton", selectButton)("actionButton", actionButton)("badgeObject", badgeObject);
}

void UpgradeStoreView::Describe(Engine::Fields& fields) {
    fields("aircraftNameText", aircraftNameText)("subtitleText", subtitleText)("powerText", powerText);
    fields("partNameText", partNameText)("deliverTime", deliverTime);
    fields("discountBanner", discountBanner)("discountText", discountText);
    fields("attributes", attributes)("parts", parts);
    fields("speedUpButton", speedUpButton);
    fields("deliveryStatus", deliveryStatus)("storeOverlay", storeOverlay);
}

void UpgradeStoreViewController::Present() {
    subscriptions += view->OnShown.Subscribe([this] { HandleShown(); });
    // The selected aircraft is read at the moment of the click, because it can change while the
    // tab exists.
    subscriptions += view->speedUpButton->OnClick.Subscribe([this] {
        auto popup = factory.CreateMetaItemShortcutPopupViewController();
        popup->SetupWithUpgrade(caches.aircrafts->SelectedAircraftId());
        PresentViewController(std::move(popup));
    });
    // Stops at the shorter of the two lists, so a view with fewer rows than parts, or with more,
    // is never indexed past its end.
    for (size_t i = 0; i < view->parts.size() && i < std::size(ConstantsData::AircraftParts); ++i) {
        const std::string part = ConstantsData::AircraftParts[i];
        UpgradePartRow& row = *view->parts[i];
        row.partNameText->SetText(CustomizationUtils::GetUpgradeLocalizedName(part));
        row.partImage->SetPicture(AircraftData::GetAircraftPartImage(part));
        // The callbacks hold their own copy of the part, since the loop variable is gone by the
        // time of a click.
        subscriptions += row.selectButton->OnClick.Subscribe([this, part] { HandleItemClicked(part); });
        subscriptions += row.actionButton->OnClick.Subscribe([this, part] { Act(part); });
    }
    subscriptions += view->deliverTime->divAduzButton->OnClick.Subscribe([this] { PresentDivAduzPopup(*this, *this); });
    view->attributes->EnableMaxLevelButton(!configs.IsNewEconomyOn());
    // The panel keeps the state of its button itself. Refresh is enough here, because
    // ShowSelectedPart asks for that state with IsMaxLevelAsked.
    subscriptions += view->attributes->OnMaxLevelButton.Subscribe([this] { Refresh(); });
    subscriptions += caches.aircrafts->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true);
    subscriptions += caches.pendingDeliveries->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true);
    subscriptions += caches.player->AddCacheObserverCallback([this](const auto&) { Refresh(); });
}

void UpgradeStoreViewController::HandleShown() {
    if (HangarController* hangar = HangarController::Find()) hangar->CameraFocusManager->ChangeFocusToUpgrades();
    const MetagamePendingDelivery* delivery = Delivery();
    const auto upgrade = delivery ? AircraftUpgradeInfo::FromId(delivery->itemId) : std::nullopt;
    // The flag is set only if there is an upgrade to show, because the left side is tested first.
    // If the tab first opens without a delivery, a later opening can still jump to a delivered
    // part.
    if (upgrade && !std::exchange(showedPendingDelivery, true)) {
        HandleItemClicked(upgrade->aircraftPart);
    } else {
        SelectPart(selectedPart.empty() ? ConstantsData::AircraftParts[0] : selectedPart);
    }
    // Updates the remaining time in the same frame as deliveryStatus does. The routine ends when the tab is hidden.
    view->StartRoutine([](UpgradeStoreViewController* self) -> Engine::Routine {
        // The controller comes in as a parameter because a coroutine keeps its parameters, whereas
        // captures would vanish with the temporary lambda. The loop compares the formatted text,
        // not the time, so it refreshes when the visible text changes rather than in each frame.
        // When a delivery disappears, the text becomes empty and causes one last refresh.
        for (std::string shown;; co_await Engine::NextFrame()) {
            const MetagamePendingDelivery* delivery = self->Delivery();
            const std::string left = delivery ? FormatUtils::TimeSpanNumeric(delivery->TimeRemaining()) : "";
            if (std::exchange(shown, left) != left) self->Refresh();
        }
    }(this));
}

// Looked up anew on each call. Callbacks that run after a popup call this again instead of keeping
// the pointer, since the delivery may have been removed by then.
const MetagamePendingDelivery* UpgradeStoreViewController::Delivery() const {
    return caches.pendingDeliveries->GetAircraftPendingDelivery(caches.aircrafts->SelectedAircraftId());
}

// Redraws everything from the caches and may be called at any time. Without a selected aircraft,
// or if the configuration doesn't know it, the view stays as it was.
void UpgradeStoreViewController::Refresh() {
    const MetagameAircraft* owned = caches.aircrafts->SelectedAircraft();
    const Aircraft* aircraft = owned ? configs.Aircrafts().GetAircraftById(owned->aircraftId) : nullptr;
    if (!aircraft) return;
    view->aircraftNameText->SetText(Engine::ToUpper(aircraft->GetNameLocalized()));
    view->subtitleText->SetText(
        configs.IsNewEconomyOn()
            ? Dravo::LocalizationManager::GetLocalizedString(Engine::ToLower(Engine::EnumName(aircraft->rarity)))
            : Dravo::LocalizationManager::GetLocalizedString("tierX", aircraft->tier) + " · " +
                  Dravo::LocalizationManager::GetLocalizedString("maxUpgradeX", aircraft->MaxUpgrade()));
    const int64_t power = GetAttributesWithUpgrades(*owned, configs, caches, true, true).GetAircraftPower();
    view->powerText->SetText(configs.IsNewEconomyOn() ? PowerCaption(power) : "");
    const auto jetRush = configs.Events().JetRushConfig(caches.player->Server());
    view->discountBanner->SetActive(jetRush && jetRush->IsAvailable());
    if (jetRush && jetRush->IsAvailable())
        view->discountText->SetText(EventUtils::GetJetRushTagText(jetRush, false, true, 20));
    for (size_t i = 0; i < view->parts.size() && i < std::size(ConstantsData::AircraftParts); ++i) {
        ShowPart(*view->parts[i], *aircraft, *owned, ConstantsData::AircraftParts[i]);
    }
    ShowSelectedPart(*aircraft, *owned);
    // A delivery whose time has run out is passed as null. From then on, the action button of its
    // row offers the installation instead.
    const MetagamePendingDelivery* delivery = Delivery();
    view->deliveryStatus->Setup(delivery && delivery->TimeRemaining() > Engine::TimeSpan() ? delivery : nullptr);
}

void UpgradeStoreViewController::ShowSelectedPart(const Aircraft& aircraft, const MetagameAircraft& owned) {
    if (selectedPart.empty()) return;
    // A part without an entry in the upgrades counts as level 1, so its next upgrade is level 2.
    // ShowPart and Act use the same default, and the three must agree, or the row would offer a
    // different level than the one that is bought.
    const int* known = owned.upgrades.Find(selectedPart);
    const int level = known ? *known : 1;
    const AircraftPartUpgrade* next = aircraft.GetUpgrade(selectedPart, level + 1);
    view->partNameText->SetText(CustomizationUtils::GetUpgradeLocalizedName(selectedPart));
    const AircraftAttributes present = GetAttributesWithUpgrades(owned, configs, caches, true, true),
                             scale = configs.Aircrafts().GetAttributesMaxValues();
    if (view->attributes->IsMaxLevelAsked()) {
        view->attributes->ShowAttributesAtMaxLevel(present, GetAttributesAtMaxLevel(owned, configs, caches), scale);
    } else {
        // The next level is tried out on a copy, which leaves the player's aircraft untouched. The
        // second argument of SetAttributes is the gain alone: if an attribute is 120 now and 130
        // with the next level, it gets 130 - 120 = 10. At the highest level there is no next
        // upgrade, the copy stays equal, and the gains are zero.
        MetagameAircraft improved = owned;
        if (next) improved.upgrades[selectedPart] = next->level;
        view->attributes->SetAttributes(
            present, GetAttributesWithUpgrades(improved, configs, caches, true, true) + -present, scale);
    }
    ShowDeliverTime(next);
    const MetagamePendingDelivery* delivery = Delivery();
    // Visible only while time is still running and the player has an item that shortens it. A
    // finished delivery has nothing left to skip.
    view->speedUpButton->Owner().SetActive(
        delivery && delivery->TimeRemaining() > Engine::TimeSpan() &&
        caches.consumables->HasMetaItemsOfType(configs.MetaItems(), MetaItemConfig::SkipUpgradeTimeType));
}

void UpgradeStoreViewController::ShowDeliverTime(const AircraftPartUpgrade* next) {
    const int tier = caches.player->Tier();
    const bool hasDivAduz = caches.player->HasDivAduzPass();
    // Gives 0 if there is no next level, which hides the display below in the same way as an
    // upgrade without a delivery time.
    const auto secondsWith = [&](const PerkModifiers& perks) {
        return next ? ApplyDiscounts(configs, *caches.player, next->purchaseInfo, perks).deliverTime : 0;
    };
    const int64_t seconds = secondsWith({});
    if (seconds == 0 || Delivery() || configs.IsNewEconomyOn()) return view->deliverTime->Hide();
    // Passes two times for the same upgrade, one without perks and one with the modifiers for the
    // player's tier. The second is calculated even if the player has no pass, so that both can be
    // compared.
    view->deliverTime->Show(
        Engine::TimeSpan::FromSeconds(double(seconds)),
        Engine::TimeSpan::FromSeconds(double(secondsWith(configs.DivAduz().GetByTier(tier).modifiers))), hasDivAduz,
        configs.DivAduz().Enabled(hasDivAduz, tier));
}

// While the aircraft has a delivery, no other part gets a badge, even if the player could pay for
// it, because Act wouldn't start a second upgrade. The delivered part gets its badge once the time
// has run out.
bool UpgradeStoreViewController::ShouldNotifyPart(const std::string& part, const AircraftPartUpgrade* next) const {
    if (const MetagamePendingDelivery* delivery = Delivery()) {
        const auto upgrade = AircraftUpgradeInfo::FromId(delivery->itemId);
        return upgrade && upgrade->aircraftPart == part && delivery->TimeRemaining() <= Engine::TimeSpan();
    }
    return next && caches.player->CanPurchase(next->purchaseInfo);
}

void UpgradeStoreViewController::ShowPart(UpgradePartRow& row, const Aircraft& aircraft, const MetagameAircraft& owned,
                                          const std::string& part) {
    const int* known = owned.upgrades.Find(part);
    const int level = known ? *known : 1;
    const auto* levels = aircraft.upgrades.Find(part);
    // A part that isn't in the configuration takes its own level as the highest, which shows a
    // full bar. With level 3 and a list of 5 levels, the text is 3/5 and the bar stands at 0.6.
    // The lower limit of 1 avoids a division by zero for an empty list.
    const int highest = levels ? int(levels->size()) : level;
    row.levelText->SetText(FormatUtils::FormatInteger(level) + "/" + FormatUtils::FormatInteger(highest));
    row.levelBar->SetValue(float(level) / float(std::max(highest, 1)));

    const AircraftPartUpgrade* next = aircraft.GetUpgrade(part, level + 1);
    const MetagamePendingDelivery* delivery = Delivery();
    // Buy creates the delivery under the name of the next upgrade, so equal ids mean that this
    // row's upgrade is on its way.
    const bool ownDelivery = delivery && next && delivery->itemId == next->name;
    Engine::Button& action = *row.actionButton;
    row.selectedImage->Owner().SetActive(part == selectedPart);
    row.badgeObject->Owner().SetActive(ShouldNotifyPart(part, next));
    action.SetInteractable(next && !waiting);
    // Installing a finished upgrade is free. In all other states the button counts as one that
    // takes payment. The test of ownDelivery comes first because the delivery may be null.
    TakesPayment::Set(action, !ownDelivery || delivery->TimeRemaining() > Engine::TimeSpan());
    if (!next) {
        action.SetCaption(Dravo::LocalizationManager::GetLocalizedString("fullyUpgraded"));
    } else if (!ownDelivery) {
        // This branch also serves the other rows while one part is being delivered. They keep
        // showing their price, and Act answers a tap with the popup. The full price is struck
        // through in front if discounts change the cost.
        const PurchaseInfo price = ApplyDiscounts(configs, *caches.player, next->purchaseInfo);
        const int64_t before = next->purchaseInfo.Cost();
        action.SetCaption((price.Cost() != before ? "<s>" + FormatUtils::FormatInteger(before) + "</s> " : "") +
                          PriceTag(price));
    } else if (delivery->TimeRemaining() <= Engine::TimeSpan()) {
        action.SetCaption(Dravo::LocalizationManager::GetLocalizedString("installUpgrade"));
    } else {
        // The cost depends on the remaining time, so it is calculated again on each refresh, as
        // the countdown goes on.
        const int64_t cost = configs.SkipDeliveryCosts().CalculateCost(delivery->TimeRemaining());
        action.SetCaption(FormatUtils::TimeSpanNumeric(delivery->TimeRemaining()) + "   " +
                          TextUtils::GetIconMesh(TextUtils::IconHard) + " " + FormatUtils::FormatInteger(cost));
    }
}

// The selection is stored before Refresh, which reads it for the row highlight and the details.
// The hangar may be absent, in which case only the view changes.
void UpgradeStoreViewController::SelectPart(const std::string& part) {
    selectedPart = part;
    Refresh();
    HangarController* hangar = HangarController::Find();
    if (!hangar) return;
    // Indexed by the value of UpgradePartName, like PartSounds in HandleItemClicked. A new part
    // needs an entry in both arrays at the same position, or the index would run past the end.
    constexpr const char* Views[] = {"Cockpit", "Fuselage", "Wings", "Turbo", "Weapons"};
    hangar->CameraFocusManager->upgradeCamera->SetPartView(Views[int(AircraftData::GetUpgradePartName(part))]);
}

void UpgradeStoreViewController::HandleItemClicked(const std::string& part) {
    // In the order of UpgradePartName
    constexpr uint32_t PartSounds[] = {AudioEvents::UpgradeCockpit, AudioEvents::UpgradeFuselage,
                                       AudioEvents::UpgradeWings, AudioEvents::UpgradeTurbo,
                                       AudioEvents::UpgradeWeapons};
    AudioManager::SendAudioEvent(PartSounds[int(AircraftData::GetUpgradePartName(part))]);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Selection);
    SelectPart(part);
}

void UpgradeStoreViewController::ShowInProgressPopup() {
    using Dravo::LocalizationManager;
    auto popup = factory.CreateGenericPopupViewController();
    const MetagamePendingDelivery* other = Delivery();
    const char* reason =
        other && other->isClaimable ? "upgradeNotInstalledErrorPhrase" : "upgradeAnotherInProgressErrorPhrase";
    popup->SetupSingleButton(
        {LocalizationManager::GetLocalizedString("upgradeFailed"), LocalizationManager::GetLocalizedString(reason)},
        {GenericPopupButtonColor::Yellow, CapitalText("ok"),
         [this] {
             // The delivery is looked up again, since it may have ended while the popup was open.
             // In that case the selection stays as it is.
             const MetagamePendingDelivery* delivery = Delivery();
             const auto upgrade = delivery ? AircraftUpgradeInfo::FromId(delivery->itemId) : std::nullopt;
             if (upgrade) HandleItemClicked(upgrade->aircraftPart);
         }},
        [] {});
    PresentViewController(std::move(popup));
}

void UpgradeStoreViewController::Act(const std::string& part) {
    if (!cooldown.LetsThrough()) return;
    // Selects the part even if nothing can be bought or an answer is awaited. Buy depends on this
    // step, because it takes the name in the confirmation from selectedPart.
    SelectPart(part);
    const MetagameAircraft* owned = caches.aircrafts->SelectedAircraft();
    const Aircraft* aircraft = owned ? configs.Aircrafts().GetAircraftById(owned->aircraftId) : nullptr;
    if (!aircraft || waiting) return;
    // Any delivery for this aircraft rules out a purchase, including one that is finished but not
    // installed. An id that can't be read as an upgrade also leads to the popup.
    if (const MetagamePendingDelivery* delivery = Delivery()) {
        const auto upgrade = AircraftUpgradeInfo::FromId(delivery->itemId);
        return upgrade && upgrade->aircraftPart == part ? Receive(*delivery) : ShowInProgressPopup();
    }
    const int* known = owned->upgrades.Find(part);
    const AircraftPartUpgrade* next = aircraft->GetUpgrade(part, (known ? *known : 1) + 1);
    if (next) Buy(next->name, next->purchaseInfo);
}

void UpgradeStoreViewController::Buy(const std::string& upgradeId, const PurchaseInfo& fullPrice) {
    // A function rather than a value, so that the confirmation can ask for the current price if
    // discounts change while it is open. It holds a copy of the full price, because the popup
    // outlives this call.
    const auto price = [this, fullPrice] { return ApplyDiscounts(configs, *caches.player, fullPrice); };
    if (!caches.player->CanPurchase(price())) return HandleNotEnoughCurrency(*this, *this, price());
    FeedbackManager::PlayConfirmButton();
    // The new economy skips the confirmation and buys at once, after the same check of the
    // player's currency.
    if (configs.IsNewEconomyOn()) return BuyInNewEconomy(upgradeId);
    const auto buy = [this, upgradeId](const PurchaseInfo& agreed) {
        // The delivery begins here at once. The server starts the same one when it receives the purchase.
        caches.pendingDeliveries->CreateDelivery(upgradeId, ItemType::AircraftUpgrade, agreed.deliverTime);
        requestors->purchase->PurchaseAircraftUpgrade(upgradeId);
    };
    HandleConfirmPurchase(*this, *this, CustomizationUtils::GetUpgradeLocalizedName(selectedPart), price, buy);
}

/// Disables the buttons. Returns a callback for success and failure, which enables them again.
auto UpgradeStoreViewController::WaitForAnswer() {
    // The flag alone doesn't redraw the buttons. Until the next Refresh, the check in Act is what
    // stops another action. The return type is deduced, so this definition must stay above
    // BuyInNewEconomy, Receive and Install, which call it.
    waiting = true;
    return WhileAlive([this](const auto&...) {
        waiting = false;
        Refresh();
    });
}

void UpgradeStoreViewController::BuyInNewEconomy(const std::string& upgradeId) {
    const auto upgrade = AircraftUpgradeInfo::FromId(upgradeId);
    if (!upgrade) return;
    // Comes after the id has been checked. If the method returned with the flag set, no answer
    // would ever clear it and the buttons would stay disabled.
    const auto done = WaitForAnswer();
    requestors->purchase->PurchaseAircraftUpgrade(upgradeId, done, done);
    // The level rises here without waiting for the server, so the rows already show it while the
    // request is under way.
    caches.aircrafts->UpdateAircraftUpgradePart(upgrade->aircraftId, upgrade->aircraftPart, upgrade->level);
    // Observers of deliveries, such as the onboarding, react to this one.
    caches.pendingDeliveries->CreateDelivery(upgradeId, ItemType::AircraftUpgrade, 0);
    // Removed straight away, because a delivery that stayed would make Act refuse the next upgrade
    // of this aircraft.
    caches.pendingDeliveries->RemovePendingDelivery(upgradeId);
}

void UpgradeStoreViewController::Receive(const MetagamePendingDelivery& delivery) {
    if (delivery.TimeRemaining() <= Engine::TimeSpan()) return Install(delivery.itemId);
    // Follows the remaining time, so the price can change while the question is open. If the
    // delivery is gone, nothing is added to the empty price.
    const auto price = [this] {
        const MetagamePendingDelivery* awaited = Delivery();
        PurchaseInfo rest;
        if (awaited) rest.hard = configs.SkipDeliveryCosts().CalculateCost(awaited->TimeRemaining());
        return rest;
    };
    if (!caches.player->CanPurchase(price())) return HandleNotEnoughCurrency(*this, *this, price());
    FeedbackManager::PlaySpendGem();
    const FinishTexts question{"finishUpgradeTitle", "finishUpgradeMessage"};
    // The id is copied, because the delivery behind the reference may no longer exist when the
    // player confirms.
    HandleConfirmFinish(*this, *this, question, price, [this, upgradeId = delivery.itemId](const PurchaseInfo& agreed) {
        // The upgrade may have become ready while the player was asked.
        const MetagamePendingDelivery* awaited = Delivery();
        if (!awaited || awaited->TimeRemaining() <= Engine::TimeSpan()) return Install(upgradeId);
        const auto done = WaitForAnswer();
        requestors->purchase->PurchaseAircraftUpgradeSkipDeliveryTime(upgradeId, agreed.hard, done, done);
    });
}

// Reached from Receive, either directly or after a confirmation that came when the time was
// already up. The sound and the haptic play at once, before the server has answered.
void UpgradeStoreViewController::Install(const std::string& upgradeId) {
    AudioManager::SendAudioEvent(UpgradeClaimedSound);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Success);
    const auto done = WaitForAnswer();
    requestors->delivery->ClaimAircraftUpgrade(upgradeId, done, done);
}

}  // namespace Stratolance
