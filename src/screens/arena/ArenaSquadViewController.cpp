/*
 * Runs the screen where the player puts owned aircraft into arena squad slots. A tap on a card
 * goes through SelectAircraftOnScroller, which sets currentAircraftIndex and then refreshes the
 * attributes panel, the buttons and the card flags from it. Changes to the squad are sent as
 * requests and aren't drawn at once: the arena cache observer calls OnSquadUpdated, which reads
 * the squad again and redraws. The cards and aircrafts lists run in parallel, so a new aircraft
 * list needs MakeCards before the next selection.
 */
#include "screens/arena/ArenaSquadViewController.h"

#include "core/audio/FeedbackManager.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftSortUtils.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/economy/CurrenciesData.h"
#include "data/progress/RankData.h"
#include "libs/logging/Logger.h"
#include "metagame/aircraft/EquippedCosmetics.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/arena/ArenaReports.h"
#include "metagame/arena/MetagameArenaRequestor.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/customization/WornPaint.h"

namespace Stratolance {

// Nothing reads this object; constructing it is what counts. A const at namespace scope has
// internal linkage, so other source files can use the same name.
const Engine::RegisterComponents<ArenaSquadView> registered;

void ArenaSquadView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("aircraftScroller", aircraftScroller)("itemTemplate", itemTemplate)("attributesPanel", attributesPanel);
    fields("addButton", addButton)("removeButton", removeButton)("squadSlots", squadSlots);
    fields("helperText", helperText)("squadPowerText", squadPowerText);
}

// OwnedAircrafts runs in the initializer list, before this class's own fields are constructed, so
// it may use just what the base class provides, such as configs and caches.
ArenaSquadViewController::ArenaSquadViewController(const ScreenServices& services)
    : TopBarViewControllerImplementation(services, ArenaLocalizer::EditSquadViewTitleKey),
      aircrafts(OwnedAircrafts()) {}

// Sorts by rarity if the new economy is on, otherwise by tier. Ownership is read at the time of
// the call, so HandleAircraftsChanged can call this again to detect a purchase.
AircraftData::AircraftList ArenaSquadViewController::OwnedAircrafts() const {
    auto all = configs.Aircrafts().GetAllAircrafts();
    all = configs.IsNewEconomyOn() ? AircraftSortUtils::SortByRarityReverse(std::move(all))
                                   : AircraftSortUtils::SortByTier(std::move(all));
    return AircraftSortUtils::WhereIsOwned(std::move(all), *caches.playerState);
}

void ArenaSquadViewController::Present() {
    TopBarViewControllerImplementation::Present();
    MakeCards();
    subscriptions += view->addButton->OnClick.Subscribe([this] { AddSelectedAircraftToSquad(); });
    subscriptions += view->removeButton->OnClick.Subscribe([this] { RemoveSelectedAircraftFromSquad(); });
    subscriptions += view->squadSlots->OnSelect.Subscribe([this](ArenaSquadSlotName slot) { OnSelectSquadSlot(slot); });
    view->attributesPanel->attributes->EnableMaxLevelButton(false);
    if (!aircrafts.empty()) SelectAircraftOnScroller(aircrafts.front()->id);
    subscriptions +=
        caches.aircrafts->AddCacheObserverCallback([this](const auto&) { HandleAircraftsChanged(); }, true);
    subscriptions += caches.arena->AddCacheObserverCallback([this](const auto&) { OnSquadUpdated(); });
    ArenaReports::ArenaSquadFormationEntered();
}

/// Updates the list if the player has bought an aircraft in a shop opened on top of this screen.
void ArenaSquadViewController::HandleAircraftsChanged() {
    AircraftData::AircraftList owned = OwnedAircrafts();
    // An unchanged list keeps its cards. An empty one is ignored, so the previous list and its
    // index stay usable.
    if (owned == aircrafts || owned.empty()) return;
    // The id is copied before the list is replaced, because a new aircraft can shift positions: if
    // index 2 is selected and the new one sorts before it, the same aircraft ends up at index 3.
    const std::string selected = SelectedAircraft() ? SelectedAircraft()->id : owned.front()->id;
    aircrafts = std::move(owned);
    MakeCards();
    SelectAircraftOnScroller(selected);
}

// Returns a copy, or a default squad while the cache has no arena info, so callers need no null
// check.
SquadInfo ArenaSquadViewController::Squad() const {
    return caches.arena->ArenaInfo() ? caches.arena->ArenaInfo()->squad : SquadInfo();
}

void ArenaSquadViewController::MakeCards() {
    // The exchange empties the list first, so it holds no pointers to cards that are being
    // destroyed.
    for (AircraftItem* card : std::exchange(cards, {})) card->Owner().DestroyNow();
    std::vector<Engine::RectTransform*> places;
    for (const Aircraft* aircraft : aircrafts) {
        AircraftItem& card = AddRow(*view->itemTemplate, view->aircraftScroller->Content()->Owner());
        card.Setup(aircraft->id, aircraft->GetNameLocalized(), aircraft->tier);
        card.SetPicture(
            PaintedThumbnail(aircraft->prefabIdentifier, WornPaint(caches, collections, aircraft->id).paintJob));
        if (configs.IsNewEconomyOn()) {
            card.SetStarFragments(caches.aircrafts->GetStarFragments(aircraft->id));
            card.SetRarityColor(configs.Currencies().RarityColor(aircraft->rarity));
        }
        // The sound belongs to the tap. Selections made by code call SelectAircraftOnScroller
        // directly and skip it.
        subscriptions += card.ItemSelected.Subscribe([this](const std::string& id) {
            FeedbackManager::PlayGeneralToggleSwitch();
            SelectAircraftOnScroller(id);
        });
        cards.push_back(&card);
        places.push_back(&Engine::RectTransform::Of(card.Owner()));
    }
    view->aircraftScroller->SetUp(places, 0);
}

void ArenaSquadViewController::SelectAircraftOnScroller(const std::string& aircraftId) {
    const auto found = std::ranges::find(aircrafts, aircraftId, &Aircraft::id);
    // An unknown id leaves the current selection as it was.
    if (found == aircrafts.end()) return Logger::LogError("invalid aircraft id {0}", aircraftId);
    // The index must be set before the panel calls below, because both read the aircraft through
    // SelectedAircraft.
    currentAircraftIndex = size_t(found - aircrafts.begin());
    view->aircraftScroller->SelectedOnClick(int(currentAircraftIndex));
    SetAircraftAttributesOnPanel();
    SetAttributesPanelAction();
}

// Needs a non-empty list, because SelectedAircraft is dereferenced without a check.
// SelectAircraftOnScroller calls it after it has found the aircraft.
void ArenaSquadViewController::SetAircraftAttributesOnPanel() {
    const Aircraft& aircraft = *SelectedAircraft();
    const MetagameAircraft* owned = caches.aircrafts->TryGetOwnedAircraftById(aircraft.id);
    const AircraftAttributes attributes =
        owned ? GetAttributesWithUpgrades(*owned, configs, caches, false, true) : aircraft.baseAttributes;
    AircraftAttributesPanel& panel = *view->attributesPanel;
    panel.SetAircraft(aircraft, attributes.GetAircraftPower());
    if (configs.IsNewEconomyOn()) panel.HideTier();
    panel.attributes->SetAttributes(attributes, {}, configs.Aircrafts().GetAttributesMaxValues());
}

// Derives the buttons, hint, panel state and card flags from the current selection and squad, so
// it can run again after either changes. A locked aircraft gets neither button and an empty hint.
void ArenaSquadViewController::SetAttributesPanelAction() {
    using Dravo::LocalizationManager;
    const Aircraft* aircraft = SelectedAircraft();
    if (!aircraft) return;
    const bool isLocked = aircraft->IsLocked(configs.Ranks(), *caches.playerState);
    const SquadInfo squad = Squad();
    const bool isOnSquad = squad.FindAircraft(aircraft->id).has_value();
    view->attributesPanel->SetState(isLocked ? AircraftAttributesPanel::State::Locked
                                             : AircraftAttributesPanel::State::None);
    view->addButton->Owner().SetActive(!isLocked && !isOnSquad);
    view->removeButton->Owner().SetActive(!isLocked && isOnSquad);
    const char* hint = isOnSquad ? "arena_remove_hint" : "arena_add_hint";
    view->helperText->SetText(isLocked ? ""
                                       : LocalizationManager::GetLocalizedString(hint, aircraft->GetNameLocalized()));
    if (isLocked) {
        const Rank* rank = configs.Ranks().GetRankThatUnlocksTier(aircraft->tier);
        view->attributesPanel->SetLockedText(
            rank ? rank->Sprite() : TextUtils::IconLock,
            rank ? LocalizationManager::GetLocalizedString("reachRank", rank->DisplayName()) : "");
    }
    // The flags of each card are set again, because a new selection changes both the card that was
    // selected and the one that is now. cards[i] must show aircrafts[i].
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->SetupWithFlags(aircrafts[i]->IsLocked(configs.Ranks(), *caches.playerState),
                                 i == currentAircraftIndex, squad.FindAircraft(aircrafts[i]->id).has_value(), false);
    }
}

void ArenaSquadViewController::AddSelectedAircraftToSquad() {
    const Aircraft* aircraft = SelectedAircraft();
    if (!aircraft) return ShowErrorMessage(ArenaLocalizer::PlaneNotSelected());
    const auto slot = Squad().FindEmptySlot();
    if (!slot) return ShowErrorMessage(ArenaLocalizer::SquadIsFull());
    PutIntoSlot(*slot, *aircraft);
}

/// If the aircraft is already in the squad, it moves to the slot.
void ArenaSquadViewController::PutIntoSlot(ArenaSquadSlotName slot, const Aircraft& aircraft) {
    const std::string name = aircraft.GetNameLocalized();
    const bool moves = Squad().FindAircraft(aircraft.id).has_value();
    // The text is chosen before the request, while the squad still tells a move from an addition.
    // The callback captures a copy, since this local is gone when the answer arrives.
    const std::string failed =
        moves ? ArenaLocalizer::FailedToMoveAircraft(name) : ArenaLocalizer::FailedToAddAircraft(name);
    requestors->arena->AddAircraftToSquad(
        slot, aircraft.id, {}, WhileAlive([this, failed](const MetagameError&) { ShowErrorMessage(failed); }));
}

void ArenaSquadViewController::RemoveSelectedAircraftFromSquad() {
    const SquadInfo squad = Squad();
    // The last aircraft can't be removed. With 1 slot in use the popup appears; with 2 the request
    // is sent.
    if (squad.AmountOfSlotsInUse() <= 1) {
        auto popup = factory.CreateGenericPopupViewController();
        popup->SetupNoButton({ArenaLocalizer::ArenaEditSquadErrorTitle(), ArenaLocalizer::ArenaEditSquadErrorText()},
                             [] {});
        return PresentViewController(std::move(popup));
    }
    const auto slot = SelectedAircraft() ? squad.FindAircraft(SelectedAircraft()->id) : std::nullopt;
    if (!slot) return;
    requestors->arena->RemoveAircraftFromSquad(*slot, {}, WhileAlive([this](const MetagameError&) {
        ShowErrorMessage(ArenaLocalizer::FailedToRemoveAircraft());
    }));
}

// Moves an aircraft with two taps. The first must hit an occupied slot and remembers it; a second
// tap on the same slot cancels, and a tap on another one requests the move. After a request,
// selectedSlot stays set until OnSquadUpdated clears it.
void ArenaSquadViewController::OnSelectSquadSlot(ArenaSquadSlotName slot) {
    const SquadInfo squad = Squad();
    if (!selectedSlot) {
        const SquadSlotInfo* tapped = squad.slots.Find(slot);
        if (!tapped || tapped->IsEmpty()) return;
        selectedSlot = slot;
        SelectAircraftOnScroller(tapped->aircraftId);
        // Highlighting the slots together and then switching off the tapped one leaves the
        // possible targets lit. In the reverse order the tapped slot would light up too.
        view->squadSlots->HighlightAllSlots(true);
        view->squadSlots->HighlightSlot(slot, false);
        // This must come after SelectAircraftOnScroller, which writes the add or remove hint into
        // the same text.
        view->helperText->SetText(Dravo::LocalizationManager::GetLocalizedString("arena_swap_hint"));
        return;
    }
    if (*selectedSlot == slot) {
        selectedSlot.reset();
        view->squadSlots->HighlightAllSlots(false);
        // Brings back the add or remove hint in place of the swap hint.
        return SetAttributesPanelAction();
    }
    const SquadSlotInfo* moved = squad.slots.Find(*selectedSlot);
    const Aircraft* aircraft = moved ? configs.Aircrafts().GetAircraftById(moved->aircraftId) : nullptr;
    if (aircraft) PutIntoSlot(slot, *aircraft);
}

// A pending two-tap move is dropped, because the remembered slot may hold something else in the
// new squad.
void ArenaSquadViewController::OnSquadUpdated() {
    const SquadInfo squad = Squad();
    selectedSlot.reset();
    view->squadSlots->HighlightAllSlots(false);
    view->squadSlots->UpdateSquad(*this, squad);
    view->squadPowerText->SetText(ArenaLocalizer::PowerWithIcon(squad.CalculateSquadPower(configs, caches)));
    SetAttributesPanelAction();
}

}  // namespace Stratolance
