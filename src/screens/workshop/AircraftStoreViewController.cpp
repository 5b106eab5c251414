#include "screens/workshop/AircraftStoreViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftSortUtils.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/progress/RankData.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/customization/WornPaint.h"
#include "screens/hangar/scene/HangarController.h"

namespace Stratolance {

static const Engine::RegisterComponents<AircraftStoreView> aircraftStoreRegistered;

static bool IsNewEconomy(const RemoteConfigCollection& configs) {
    const auto economy = configs.NewEconomyConfiguration();
    return economy && economy->enabled;
}

void AircraftStoreView::Describe(Engine::Fields& fields) {
    fields("attributesPanel", attributesPanel)("scrollView", scrollView)("itemPrefab", itemPrefab);
}

AircraftStoreViewController::AircraftStoreViewController(const ScreenServices& services,
                                                         const std::string& initialAircraftId)
    : ScreenServices(services),
      orderedAircrafts(IsNewEconomy(configs)
                           ? AircraftSortUtils::SortAircraftStoreInNewEconomy(configs.Aircrafts(), *caches.playerState)
                           : AircraftSortUtils::SortAircraftStore(configs.Aircrafts(), *caches.playerState)) {
    const std::string& first = initialAircraftId.empty() ? caches.aircrafts->SelectedAircraftId() : initialAircraftId;
    for (size_t i = 0; i < orderedAircrafts.size(); ++i) {
        if (orderedAircrafts[i]->id == first) currentAircraftIndex = i;
    }
}

void AircraftStoreViewController::Present() {
    if (orderedAircrafts.empty()) return;
    MakeCards();
    subscriptions += view->OnShown.Subscribe([this] { HandleShown(); });
    subscriptions += view->OnHidden.Subscribe([this] { HandleHidden(); });
    subscriptions += view->attributesPanel->attributes->OnMaxLevelButton.Subscribe(
        [this](bool pressed) { pressed ? ShowMaxAttributes() : ShowAttributes(); });
    view->attributesPanel->attributes->EnableMaxLevelButton(!IsNewEconomy(configs));
    subscriptions += view->attributesPanel->OnPurchaseClicked.Subscribe([this] { HandlePurchaseAircraftClick(); });
    subscriptions += view->attributesPanel->OnUseClicked.Subscribe([this] { HandleEquipAircraftClick(); });
}

void AircraftStoreViewController::HandleShown() {
    if (HangarController* hangar = HangarController::Find()) hangar->CameraFocusManager->ChangeFocusToAircrafts();
    whileShown += caches.aircrafts->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true);
    whileShown += caches.player->AddCacheObserverCallback([this](const auto&) { Refresh(); });
}

void AircraftStoreViewController::Dismiss() {
    HandleHidden();
    IAttachableViewController::Dismiss();
}

void AircraftStoreViewController::HandleHidden() {
    whileShown.End();
    // He may have looked at another one last.
    if (HangarController* hangar = HangarController::Find()) {
        const std::string& selected = caches.aircrafts->SelectedAircraftId();
        hangar->HangarJet->ChangeJet(selected, WornPaint(caches, collections, selected));
    }
}

void AircraftStoreViewController::MakeCards() {
    std::vector<Engine::RectTransform*> places;
    for (const Aircraft* aircraft : orderedAircrafts) {
        Engine::Entity& copy = view->itemPrefab->Owner().Clone(&view->scrollView->Content()->Owner());
        copy.SetActive(true);
        AircraftItem& card = *copy.Get<AircraftItem>();
        card.Setup(aircraft->id, aircraft->GetNameLocalized(), aircraft->tier);
        subscriptions += card.ItemSelected.Subscribe([this](const std::string& id) { HandleItemClicked(id); });
        cards.push_back(&card);
        places.push_back(&Engine::RectTransform::Of(copy));
    }
    view->scrollView->SetUp(places, int(currentAircraftIndex));
}

void AircraftStoreViewController::Refresh() {
    RefreshCards();
    SetupAircraft();
}

void AircraftStoreViewController::RefreshCards() {
    for (size_t i = 0; i < cards.size(); ++i) {
        const Aircraft& aircraft = *orderedAircrafts[i];
        cards[i]->SetupWithFlags(IsLocked(aircraft), i == currentAircraftIndex, caches.aircrafts->IsOwned(aircraft.id),
                                 ShouldNotifyItem(aircraft));
        cards[i]->SetPicture(PaintedThumbnail(aircraft.id, WornPaint(caches, collections, aircraft.id).paintJob));
    }
}

void AircraftStoreViewController::SetupAircraft() {
    using State = AircraftAttributesPanel::State;
    const Aircraft& aircraft = Current();
    if (HangarController* hangar = HangarController::Find()) {
        hangar->HangarJet->ChangeJet(aircraft.id, WornPaint(caches, collections, aircraft.id));
    }

    const AircraftAttributes attributes = CurrentAttributes(aircraft);
    AircraftAttributesPanel& panel = *view->attributesPanel;
    panel.SetAircraft(aircraft, attributes.GetAircraftPower());
    ShowAttributes();
    if (IsLocked(aircraft)) {
        panel.SetState(State::Locked);
        const Engine::TimeSpan wait = aircraft.GetUnlockDateTime(*caches.playerState) - AppDateTime::UtcNow();
        const Rank* rank = configs.Ranks().GetRankThatUnlocksTier(aircraft.tier);
        panel.SetLockedText(wait > Engine::TimeSpan() ? FormatUtils::TimeSpanShort(wait)
                            : rank                    ? rank->AbbreviationDisplayNoGrade()
                                                      : "");
    } else if (caches.aircrafts->IsSelected(aircraft.id)) {
        panel.SetState(State::Static);
    } else {
        panel.SetState(State::Interactable);
        panel.SetPurchaseInfo(aircraft.purchaseInfo);
        panel.EnablePurchase(!caches.aircrafts->IsOwned(aircraft.id));
    }
}

void AircraftStoreViewController::ShowAttributes() {
    const Aircraft* equipped = configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId());
    const AircraftAttributes attributes = CurrentAttributes(Current());
    view->attributesPanel->attributes->CompareAttributes(equipped ? CurrentAttributes(*equipped) : attributes,
                                                         attributes, configs.Aircrafts().GetAttributesMaxValues());
}

void AircraftStoreViewController::ShowMaxAttributes() {
    const AircraftData& aircrafts = configs.Aircrafts();
    const std::string& equipped = caches.aircrafts->SelectedAircraftId();
    const AircraftAttributes highest = aircrafts.GetAttributesMaxValuesForAircraft(Current().id);
    AircraftAttributeBars& bars = *view->attributesPanel->attributes;
    if (Current().id == equipped) {
        return bars.ShowAttributesAtMaxLevel(CurrentAttributes(Current()), highest, aircrafts.GetAttributesMaxValues());
    }
    bars.CompareAttributes(aircrafts.GetAttributesMaxValuesForAircraft(equipped), highest,
                           aircrafts.GetAttributesMaxValues());
}

void AircraftStoreViewController::HandleItemClicked(const std::string& aircraftId) {
    for (size_t i = 0; i < orderedAircrafts.size(); ++i) {
        if (orderedAircrafts[i]->id == aircraftId) currentAircraftIndex = i;
    }
    FeedbackManager::PlayGeneralToggleSwitch();
    view->scrollView->SelectedOnClick(int(currentAircraftIndex));
    Refresh();
}

void AircraftStoreViewController::HandlePurchaseAircraftClick() {
    const Aircraft& aircraft = Current();
    if (!requestors || buying || caches.aircrafts->IsOwned(aircraft.id) || IsLocked(aircraft)) return;
    if (!caches.player->CanPurchase(aircraft.purchaseInfo)) return HandleNotEnoughCurrency(*this, *this, aircraft.purchaseInfo);
    FeedbackManager::PlayConfirmButton();
    HandleConfirmPurchase(*this, *this, aircraft.GetNameLocalized(), aircraft.purchaseInfo, [this, &aircraft] {
        if (std::exchange(buying, true)) return;
        const auto done = WhileAlive([this](const auto&...) {
            buying = false;
            Refresh();
        });
        requestors->purchase->PurchaseAircraft(aircraft, done, done);
    });
}

void AircraftStoreViewController::HandleEquipAircraftClick() {
    if (!requestors) return;
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Success);
    requestors->aircraft->SelectAircraft(Current().id);
}

bool AircraftStoreViewController::IsLocked(const Aircraft& aircraft) const {
    return aircraft.IsLocked(configs.Ranks(), *caches.playerState);
}

bool AircraftStoreViewController::ShouldNotifyItem(const Aircraft& aircraft) const {
    if (IsLocked(aircraft) || caches.aircrafts->IsOwned(aircraft.id)) return false;
    return caches.player->CanPurchase(aircraft.purchaseInfo) &&
           (IsNewEconomy(configs) || aircraft.tier > caches.player->Tier());
}

AircraftAttributes AircraftStoreViewController::CurrentAttributes(const Aircraft& aircraft) const {
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(aircraft.id);
    return owned ? GetAttributesWithUpgrades(*owned, configs, caches, true, true) : aircraft.baseAttributes;
}

}  // namespace Stratolance
