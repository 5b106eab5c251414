/*
 * Offers the owned aircraft that still lack a given paint job and hands the id of the chosen one
 * to a callback. The constructor builds and sorts the list and picks the starting index, then
 * Present draws the cards from it. The list, the cards and the places given to the scroll view
 * share one order, so a single index serves all three. Taps on a card and selections from the
 * scroll view both end in SelectAircraft, which moves the highlight. Confirming runs the callback,
 * while going back raises Cancelled instead.
 */
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/JetStoreOrderData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"

namespace Stratolance {

const Engine::RegisterComponents<BattlePassAircraftSelectorPopupView> registered;

void BattlePassAircraftSelectorPopupView::Describe(Engine::Fields& fields) {
    fields("description", description)("confirmButton", confirmButton)("cancelButton", cancelButton);
    fields("closeButton", closeButton)("backdrop", backdrop)("scrollView", scrollView)("itemPrefab", itemPrefab);
}

void BattlePassAircraftSelectorPopupView::Setup(const std::string& paintJobName) {
    description->SetText(Dravo::LocalizationManager::GetLocalizedString("battlePassUnlockPaintjob", paintJobName));
}

BattlePassAircraftSelectorPopupViewController::BattlePassAircraftSelectorPopupViewController(
    const ScreenServices& services, const PaintJobConfig& paintJob, ConfirmHandler onConfirm)
    : ScreenServices(services),
      looks(collections.paintJobs.GetPaintJobById(paintJob.id)),
      onConfirm(std::move(onConfirm)) {
    // The view takes the name from the configuration entry, while the pictures use the paint job
    // looked up by the same id.
    view->Setup(paintJob.GetNameLocalized());
    SetupAircrafts(paintJob.id);
}

/// Lists the owned aircraft that don't have the paint job yet, highest tiers first. Within a tier, aircraft that the
/// store doesn't list come first, then the others in the store's order.
void BattlePassAircraftSelectorPopupViewController::SetupAircrafts(const std::string& paintJobId) {
    // Each tier lowers the sort key by 100, so higher tiers come first. A tier 3 aircraft at store
    // position 4 gets 4 - 300 = -296, and a tier 2 aircraft at the same position gets -196. Tiers
    // stay apart as long as store positions don't exceed 98.
    constexpr int TierOrderOffset = -100;
    for (const MetagameAircraft& owned : caches.aircrafts->OwnedAircrafts()) {
        const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(owned.aircraftId);
        // An owned aircraft without a configuration entry is left out, because its tier, name and
        // picture come from there.
        if (aircraft && !caches.paintJobs->HasPaintJobByIdAndAircraftId(paintJobId, aircraft->id)) {
            orderedAircrafts.push_back(aircraft);
        }
    }
    const std::vector<std::string>& store = configs.JetStoreOrderData().JetStoreOrder();
    // Unlisted aircraft of one tier share the same key, so the stable sort keeps them in the order
    // in which they are owned.
    std::ranges::stable_sort(orderedAircrafts, {}, [&](const Aircraft* aircraft) {
        const auto found = std::ranges::find(store, aircraft->id);
        const int position = found == store.end() ? -1 : int(found - store.begin());
        return position + aircraft->tier * TierOrderOffset;
    });
    const auto selected = std::ranges::find_if(
        orderedAircrafts, [this](const Aircraft* aircraft) { return caches.aircrafts->IsSelected(aircraft->id); });
    // If the selected aircraft already has the paint job, it isn't in the list and the index stays
    // 0, the first card.
    if (selected != orderedAircrafts.end()) currentAircraftIndex = int(selected - orderedAircrafts.begin());
}

void BattlePassAircraftSelectorPopupViewController::Present() {
    subscriptions += view->confirmButton->OnClick.Subscribe([this] { OnConfirm(); });
    CloseOnClick({view->cancelButton, view->closeButton, view->backdrop});
    subscriptions += view->ScrollView().ItemSelected.Subscribe([this](int index) { SelectAircraft(index); });
    view->confirmButton->SetInteractable(!orderedAircrafts.empty());
    RefreshAircraftsList();
}

void BattlePassAircraftSelectorPopupViewController::RefreshAircraftsList() {
    std::vector<Engine::RectTransform*> places;
    for (const Aircraft* aircraft : orderedAircrafts) {
        AircraftItem& card = AddRow(view->ItemPrefab(), view->ScrollView().Content()->Owner());
        card.Setup(aircraft->id, aircraft->GetNameLocalized(), aircraft->tier);
        card.SetPicture(PaintedThumbnail(aircraft->prefabIdentifier, looks));
        // The size is read before this card is added, so it equals the card's own index.
        card.SetupWithFlags(false, int(cards.size()) == currentAircraftIndex, true, false);
        subscriptions += card.ItemSelected.Subscribe([this](const std::string& id) { HandleItemClicked(id); });
        cards.push_back(&card);
        places.push_back(&Engine::RectTransform::Of(card.Owner()));
    }
    view->ScrollView().SetUp(places, currentAircraftIndex);
}

void BattlePassAircraftSelectorPopupViewController::HandleItemClicked(const std::string& aircraftId) {
    // Cards report an aircraft id, while the selection works with indexes, so the id is translated
    // first.
    const auto found = std::ranges::find(orderedAircrafts, aircraftId, &Aircraft::id);
    const int index = int(found - orderedAircrafts.begin());
    if (found == orderedAircrafts.end() || index == currentAircraftIndex) return;
    // If the scroll view answers this call with its own ItemSelected, one of the two calls to
    // SelectAircraft finds the index already current and does nothing. The sound therefore plays
    // once.
    view->ScrollView().SelectedOnClick(index);
    SelectAircraft(index);
}

void BattlePassAircraftSelectorPopupViewController::SelectAircraft(int index) {
    // The range is checked against the cards, not the aircraft, so a selection that arrives before
    // the cards are drawn is ignored.
    if (index == currentAircraftIndex || index < 0 || index >= int(cards.size())) return;
    FeedbackManager::PlayGeneralToggleSwitch();
    // The old card loses its highlight before the index moves on, since the index is the sole
    // record of which card has it.
    cards[size_t(currentAircraftIndex)]->SetupWithFlags(false, false, true, false);
    cards[size_t(index)]->SetupWithFlags(false, true, true, false);
    currentAircraftIndex = index;
}

void BattlePassAircraftSelectorPopupViewController::OnConfirm() {
    // With an empty list the index is still 0, which would read past the end.
    if (orderedAircrafts.empty()) return;
    onConfirm(orderedAircrafts[size_t(currentAircraftIndex)]->id);
    Close();
}

// Tells listeners that no aircraft was chosen. The confirm handler isn't called on this path.
void BattlePassAircraftSelectorPopupViewController::Back() {
    Cancelled();
    Close();
}

}  // namespace Stratolance
