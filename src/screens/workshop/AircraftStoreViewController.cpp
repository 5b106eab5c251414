/*
 * Drives the tab in which the player browses, compares, buys and equips aircraft. The constructor
 * sorts the list and chooses the current aircraft, and Present makes one card for each entry and
 * connects the view's events. After that, nearly everything that changes the picture ends in
 * Refresh, which redraws the cards and then the panel and the hangar from the caches and configs.
 * Subscriptions made in Present outlast a change of tab, while those in whileShown, like the
 * routine that runs FollowCalendar each second, last only while the tab is shown.
 */
#include "screens/workshop/AircraftStoreViewController.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/PlayerState.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftSortUtils.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/economy/CurrenciesData.h"
#include "data/progress/RankData.h"
#include "libs/assets/BundlesController.h"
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

const Engine::RegisterComponents<AircraftStoreView> registered;

static constexpr const char* AircraftLabel = "aircraft";
static constexpr uint32_t AircraftEquippedSound = AudioEvents::AircraftEquipped;

void AircraftStoreView::Describe(Engine::Fields& fields) {
    fields("attributesPanel", attributesPanel)("scrollView", scrollView)("itemPrefab", itemPrefab);
    fields("infoButton", infoButton);
}

AircraftStoreViewController::AircraftStoreViewController(const ScreenServices& services,
                                                         const std::string& initialAircraftId)
    : ScreenServices(services), orderedAircrafts(ListAircrafts()) {
    // The list must be filled before this, because the id is looked up in it. An empty id means
    // the aircraft that the player has selected.
    ChooseCurrent(initialAircraftId.empty() ? caches.aircrafts->SelectedAircraftId() : initialAircraftId);
}

AircraftData::AircraftList AircraftStoreViewController::ListAircrafts() const {
    return configs.IsNewEconomyOn()
               ? AircraftSortUtils::SortAircraftStoreInNewEconomy(configs.Aircrafts(), *caches.playerState)
               : AircraftSortUtils::SortAircraftStore(configs.Aircrafts(), *caches.playerState);
}

// Turns an id into an index of the ordered list. An id that is not listed leaves the index as it
// was.
void AircraftStoreViewController::ChooseCurrent(const std::string& aircraftId) {
    for (size_t i = 0; i < orderedAircrafts.size(); ++i) {
        if (orderedAircrafts[i]->id == aircraftId) currentAircraftIndex = i;
    }
}

void AircraftStoreViewController::Present() {
    // With nothing listed, no event is connected, so no handler that needs a current aircraft can
    // run.
    if (orderedAircrafts.empty()) return;
    MakeCards();
    subscriptions += view->OnShown.Subscribe([this] { HandleShown(); });
    subscriptions += view->OnHidden.Subscribe([this] { HandleHidden(); });
    // The event comes for both press and release. ShowAttributes asks the bars which of the two it
    // was and draws the matching values.
    subscriptions += view->attributesPanel->attributes->OnMaxLevelButton.Subscribe([this] { ShowAttributes(); });
    view->attributesPanel->attributes->EnableMaxLevelButton(!configs.IsNewEconomyOn());
    subscriptions += view->attributesPanel->OnPurchaseClicked.Subscribe([this] { HandlePurchaseAircraftClick(); });
    subscriptions +=
        view->attributesPanel->OnLockedClicked.Subscribe([this] { OpenFromTopBar(*this, *this, "ranks"); });
    subscriptions += view->attributesPanel->OnUseClicked.Subscribe([this] { HandleEquipAircraftClick(); });
    view->infoButton->Owner().SetActive(configs.IsNewEconomyOn());
    subscriptions += view->infoButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateShardInfoPopupViewController()); });
    subscriptions += view->scrollView->ItemSelected.Subscribe([this](int index) { HandleItemSelected(size_t(index)); });
    if (auto* bundles = Engine::World::Current().FindFirst<BundlesController>()) {
        subscriptions += bundles->AddObserver([this](const std::string& label) {
            if (!Engine::EqualIgnoringCase(label, AircraftLabel)) return;
            aircraftsDownloaded = true;
            RefreshIfShown();
        });
        // Asked only after the observer is in place, so that a download that ends in between is
        // still noticed.
        CheckDownloads();
    }
}

// Keeps up with what changes by time alone, for which no cache raises an event: aircraft that
// enter or leave the list, countdowns, and locks that open.
void AircraftStoreViewController::FollowCalendar() {
    auto listed = ListAircrafts();
    if (listed.size() != orderedAircrafts.size()) {
        // The index belongs to the old order, so the current aircraft is remembered by id and
        // looked up again in the new list.
        const std::string current = Current().id;
        orderedAircrafts = std::move(listed);
        ChooseCurrent(current);
        for (AircraftItem* card : std::exchange(cards, {})) card->Owner().DestroyNow();
        MakeCards();
        return Refresh();
    }
    // The panel's countdown is written only by Refresh, so an aircraft with an unlock date is
    // redrawn each second. The count catches the other cards: if 5 were locked at the last refresh
    // and one date passes, 4 differs from 5 and everything is redrawn once, since RefreshCards
    // then stores 4.
    const bool waits = Current().GetUnlockDateTime(*caches.playerState) > Engine::DateTime();
    if (waits || CountLocked() != lockedCards) Refresh();
}

int AircraftStoreViewController::CountLocked() const {
    return int(std::ranges::count_if(orderedAircrafts, [this](auto* aircraft) { return IsLocked(*aircraft); }));
}

Engine::Task<> AircraftStoreViewController::CheckDownloads() {
    // The view can be destroyed while the answer is awaited. This reference lives in the coroutine
    // itself, so it can be tested before any member of the controller is touched.
    const Engine::Ref<AircraftStoreView> alive(view);
    std::vector<std::string> labels(1, AircraftLabel);
    auto question = Engine::World::Current().FindFirst<BundlesController>()->AreBundlesCached(std::move(labels));
    const bool cached = co_await std::move(question);
    if (!alive) co_return;
    aircraftsDownloaded = aircraftsDownloaded && cached;
    RefreshIfShown();
}

/// While another tab is open, the aircraft in the hangar may be trying on a paint job, which Refresh would remove.
void AircraftStoreViewController::RefreshIfShown() {
    if (view->IsActiveAndEnabled()) Refresh();
}

void AircraftStoreViewController::HandleShown() {
    if (HangarController* hangar = HangarController::Find()) {
        hangar->CameraFocusManager->ChangeFocusToAircrafts();
        MakeRoomForPanel();
    }
    // Both observers go into whileShown, so that a cache change behind another tab does not put
    // the browsed aircraft back into the hangar.
    whileShown += caches.aircrafts->AddCacheObserverCallback([this](const auto&) { Refresh(); }, true);
    whileShown += caches.player->AddCacheObserverCallback([this](const auto&) { Refresh(); });
    // Ends when the tab is hidden.
    view->StartRoutine([](AircraftStoreViewController* self) -> Engine::Routine {
        for (;;) {
            co_await Engine::RealSeconds{1};
            self->FollowCalendar();
        }
    }(this));
}

void AircraftStoreViewController::MakeRoomForPanel() {
    if (HangarController* hangar = HangarController::Find()) hangar->MakeRoomForPanel(Current());
}

void AircraftStoreViewController::Dismiss() {
    // Gives the hangar back its selected aircraft and its room before the base class does its own
    // part.
    HandleHidden();
    IAttachableViewController::Dismiss();
}

void AircraftStoreViewController::HandleHidden() {
    whileShown.End();
    if (HangarController* hangar = HangarController::Find()) hangar->TakeRoomBack();
    // The player may have looked at another aircraft last.
    UpdateJetPrefab(caches.aircrafts->SelectedAircraftId());
}

// Puts the aircraft into the hangar in the paint it wears, or a shadow while its model is
// downloading. Does nothing without a hangar or for an unknown id.
void AircraftStoreViewController::UpdateJetPrefab(const std::string& aircraftId) {
    HangarController* hangar = HangarController::Find();
    const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(aircraftId);
    if (!hangar || !aircraft) return;
    if (IsDownloading(*aircraft)) return hangar->HangarJet->ChangeJetToShadow();
    hangar->HangarJet->ChangeJet(aircraft->prefabIdentifier, WornPaint(caches, collections, aircraftId));
}

// Adds one card per aircraft in list order, so cards[i] belongs to orderedAircrafts[i], which
// RefreshCards relies on. The cards must be gone from the old list before this is called again.
void AircraftStoreViewController::MakeCards() {
    std::vector<Engine::RectTransform*> places;
    for (const Aircraft* aircraft : orderedAircrafts) {
        AircraftItem& card = AddRow(*view->itemPrefab, view->scrollView->Content()->Owner());
        card.Setup(aircraft->id, aircraft->GetNameLocalized(), aircraft->tier);
        if (configs.IsNewEconomyOn()) card.SetRarityColor(configs.Currencies().RarityColor(aircraft->rarity));
        subscriptions += card.ItemSelected.Subscribe([this](const std::string& id) { HandleItemClicked(id); });
        cards.push_back(&card);
        places.push_back(&Engine::RectTransform::Of(card.Owner()));
    }
    view->scrollView->SetUp(places, int(currentAircraftIndex));
}

void AircraftStoreViewController::Refresh() {
    RefreshCards();
    SetupAircraft();
}

void AircraftStoreViewController::RefreshCards() {
    // FollowCalendar compares against this number to see whether a lock has opened or closed
    // since.
    lockedCards = CountLocked();
    for (size_t i = 0; i < cards.size(); ++i) {
        const Aircraft& aircraft = *orderedAircrafts[i];
        const bool isOwned = caches.aircrafts->IsOwned(aircraft.id), newEconomy = configs.IsNewEconomyOn();
        // In the new economy the stars already tell that an aircraft is owned, so the owned mark
        // stays off.
        cards[i]->SetupWithFlags(IsLocked(aircraft), i == currentAircraftIndex, isOwned && !newEconomy,
                                 ShouldNotifyItem(aircraft));
        cards[i]->SetLockedUntil(aircraft.GetUnlockDateTime(*caches.playerState));
        cards[i]->SetDownloadingPanelVisibility(IsDownloading(aircraft));
        // An owned aircraft shows its stars, and one that is collected for shows balance and cost,
        // such as "30/50". In all other cases the tier from Setup remains on the card.
        if (newEconomy && isOwned) {
            cards[i]->SetStarFragments(caches.aircrafts->GetStarFragments(aircraft.id));
        } else if (newEconomy && aircraft.purchaseInfo.HasGenericCurrencyCost()) {
            cards[i]->SetGenericCurrencyPurchaseInfo(
                caches.player->GetCurrentBalanceForPurchaseInfo(aircraft.purchaseInfo), aircraft.purchaseInfo.Cost());
        }
        cards[i]->SetPicture(
            PaintedThumbnail(aircraft.prefabIdentifier, WornPaint(caches, collections, aircraft.id).paintJob));
    }
}

// Fills the panel for the current aircraft. SetRarity comes after SetAircraft, because it puts the
// rarity where the tier would be.
void AircraftStoreViewController::SetupAircraft() {
    using State = AircraftAttributesPanel::State;
    const Aircraft& aircraft = Current();
    UpdateJetPrefab(aircraft.id);
    const AircraftAttributes attributes = CurrentAttributes(aircraft);
    AircraftAttributesPanel& panel = *view->attributesPanel;
    panel.SetAircraft(aircraft, configs.IsNewEconomyOn() ? std::optional(attributes.GetAircraftPower()) : std::nullopt);
    if (configs.IsNewEconomyOn()) {
        panel.SetRarity(
            Dravo::LocalizationManager::GetLocalizedString(Engine::ToLower(Engine::EnumName(aircraft.rarity))),
            configs.Currencies().RarityColor(aircraft.rarity), caches.aircrafts->GetStarFragments(aircraft.id));
    }
    ShowAttributes();
    // The order of the cases decides: a lock hides every other button, the selected aircraft gets
    // the static one, and only the rest can be bought or used.
    if (IsLocked(aircraft)) {
        ShowLocked(aircraft);
    } else if (caches.aircrafts->IsSelected(aircraft.id)) {
        panel.SetState(State::Static);
    } else {
        panel.SetState(State::Interactable);
        panel.SetPurchaseInfo(
            aircraft.purchaseInfo,
            aircraft.purchaseInfo.HasGenericCurrencyCost()
                ? std::optional(caches.player->GetCurrentBalanceForPurchaseInfo(aircraft.purchaseInfo))
                : std::nullopt);
        // Has to follow SetState, since it chooses between the two buttons of the state
        // Interactable.
        panel.EnablePurchase(!caches.aircrafts->IsOwned(aircraft.id));
    }
}

void AircraftStoreViewController::ShowLocked(const Aircraft& aircraft) {
    AircraftAttributesPanel& panel = *view->attributesPanel;
    panel.SetState(AircraftAttributesPanel::State::Locked);
    const Engine::TimeSpan wait = aircraft.GetUnlockDateTime(*caches.playerState) - AppDateTime::UtcNow();
    // A date that is still ahead takes precedence over the rank. At zero or below, the missing
    // rank is what remains to be explained.
    if (wait > Engine::TimeSpan()) {
        return panel.SetLockedText(TextUtils::IconClock, FormatUtils::TimeSpanShort(wait), false);
    }
    const Rank* rank = configs.Ranks().GetRankThatUnlocksTier(aircraft.tier);
    // Without a rank for this tier there is nothing to explain, so only the lock is shown and a
    // click has no effect.
    if (!rank) return panel.SetLockedText(TextUtils::IconLock, "", false);
    panel.SetLockedText(rank->Sprite(),
                        Dravo::LocalizationManager::GetLocalizedString("reachRank", rank->DisplayName()), true);
}

void AircraftStoreViewController::ShowAttributes() {
    if (view->attributesPanel->attributes->IsMaxLevelAsked()) return ShowMaxAttributes();
    const Aircraft* equipped = configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId());
    const AircraftAttributes attributes = CurrentAttributes(Current());
    // If no equipped aircraft is found, the aircraft is compared with itself, so the bars show no
    // difference.
    view->attributesPanel->attributes->CompareAttributes(equipped ? CurrentAttributes(*equipped) : attributes,
                                                         attributes, configs.Aircrafts().GetAttributesMaxValues());
}

void AircraftStoreViewController::ShowMaxAttributes() {
    const Aircraft* equipped = configs.Aircrafts().GetAircraftById(caches.aircrafts->SelectedAircraftId());
    const AircraftAttributes highest = MaxLevelAttributes(Current()),
                             scale = configs.Aircrafts().GetAttributesMaxValues();
    AircraftAttributeBars& bars = *view->attributesPanel->attributes;
    // The equipped aircraft is measured against its own full upgrade. Any other is compared with
    // the equipped one, both fully upgraded, so that the difference comes from the aircraft and
    // not from upgrades still to be made. The test is by address, so the list and the lookup must
    // yield the same object.
    if (!equipped || equipped == &Current()) {
        return bars.ShowAttributesAtMaxLevel(CurrentAttributes(Current()), highest, scale);
    }
    bars.CompareAttributes(MaxLevelAttributes(*equipped), highest, scale);
}

void AircraftStoreViewController::HandleItemClicked(const std::string& aircraftId) {
    // The index is set before the scroll view is told, so if that reports the same card,
    // HandleItemSelected returns at once and nothing is played or redrawn twice.
    ChooseCurrent(aircraftId);
    FeedbackManager::PlayGeneralToggleSwitch();
    view->scrollView->SelectedOnClick(int(currentAircraftIndex));
    MakeRoomForPanel();
    Refresh();
}

void AircraftStoreViewController::HandleItemSelected(size_t index) {
    // A negative index from the scroll view is caught here too: as size_t, -1 becomes the largest
    // value and is beyond the list.
    if (index == currentAircraftIndex || index >= orderedAircrafts.size()) return;
    currentAircraftIndex = index;
    FeedbackManager::PlayGeneralToggleSwitch();
    MakeRoomForPanel();
    Refresh();
}

void AircraftStoreViewController::HandlePurchaseAircraftClick() {
    const Aircraft& aircraft = Current();
    if (buying || caches.aircrafts->IsOwned(aircraft.id) || IsLocked(aircraft)) return;
    if (!caches.player->CanPurchase(aircraft.purchaseInfo))
        return HandleNotEnoughCurrency(*this, *this, aircraft.purchaseInfo);
    FeedbackManager::PlayConfirmButton();
    // The reference is to the aircraft itself and not to a place in the list, so the purchase
    // stays with it even if another card becomes current before the player confirms.
    HandleConfirmPurchase(*this, *this, aircraft.GetNameLocalized(), aircraft.purchaseInfo, [this, &aircraft] {
        // Tested again and set in one step, because the check above ran before the confirmation. A
        // second confirmation during a purchase is dropped.
        if (std::exchange(buying, true)) return;
        // Runs after success and failure alike. If either left buying set, no further purchase
        // could be started.
        const auto done = [this] {
            buying = false;
            Refresh();
        };
        requestors->purchase->PurchaseAircraft(aircraft, WhileAlive(done),
                                               WhileAlive([done](const MetagameError&) { done(); }));
    });
}

void AircraftStoreViewController::HandleEquipAircraftClick() {
    AudioManager::SendAudioEvent(AircraftEquippedSound);
    FeedbackManager::PlayHaptic(Engine::HapticPreset::Success);
    // No Refresh follows here. The observer of the aircraft cache, added in HandleShown, redraws
    // once the cache reports a change.
    requestors->aircraft->SelectAircraft(Current().id);
}

bool AircraftStoreViewController::IsLocked(const Aircraft& aircraft) const {
    return aircraft.IsLocked(configs.Ranks(), *caches.playerState);
}

// Marks an aircraft that the player could buy right now. In the old economy its tier must also be
// above the player's: at tier 5, an affordable aircraft of tier 5 gets no badge, but one of tier 6
// does.
bool AircraftStoreViewController::ShouldNotifyItem(const Aircraft& aircraft) const {
    if (IsLocked(aircraft) || caches.aircrafts->IsOwned(aircraft.id)) return false;
    return caches.player->CanPurchase(aircraft.purchaseInfo) &&
           (configs.IsNewEconomyOn() || aircraft.tier > caches.player->Tier());
}

// Upgrades count only for owned aircraft. Others show their base values.
AircraftAttributes AircraftStoreViewController::CurrentAttributes(const Aircraft& aircraft) const {
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(aircraft.id);
    return owned ? GetAttributesWithUpgrades(*owned, configs, caches, true, true) : aircraft.baseAttributes;
}

AircraftAttributes AircraftStoreViewController::MaxLevelAttributes(const Aircraft& aircraft) const {
    // An aircraft that is not owned has no entry in the cache, so one with nothing but the id set
    // takes its place in the calculation.
    MetagameAircraft shown;
    shown.aircraftId = aircraft.id;
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(aircraft.id);
    return GetAttributesAtMaxLevel(owned ? *owned : shown, configs, caches);
}

}  // namespace Stratolance
