/*
 * Fills the list of a player's aircraft and the panel for the selected one. Setup turns the
 * profile into entries, which both the rows and the panel read, and the list then calls back
 * GetCellView with an index into them. A click on a row goes to Select, which stores the id,
 * refreshes the panel through ShowSelected and moves the frame among the visible rows.
 */
#include "screens/profile/PlayerProfileCollectionTab.h"

#include <algorithm>

#include "core/audio/FeedbackManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "screens/profile/ProfileAircraft.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<PlayerProfileCollectionCell, PlayerProfileCollectionTab> registered;

void PlayerProfileCollectionCell::Describe(Engine::Fields& fields) {
    fields("cellButton", cellButton)("selectedFrame", selectedFrame)("aircraftImage", aircraftImage);
    fields("aircraftName", aircraftName)("aircraftTier", aircraftTier)("aircraftPower", aircraftPower);
}

void PlayerProfileCollectionCell::Setup(const Aircraft& model, const PaintJob* paintJob, int64_t power, bool selected) {
    aircraftId = model.id;
    aircraftImage->SetPicture(PaintedThumbnail(model.prefabIdentifier, paintJob));
    aircraftName->SetText(model.GetNameLocalized());
    aircraftTier->SetText(LocalizationManager::GetLocalizedString("tierX", model.tier));
    aircraftPower->SetText(LocalizationManager::GetLocalizedString("powerX", FormatUtils::FormatInteger(power)));
    SetSelected(selected);
}

void PlayerProfileCollectionTab::Describe(Engine::Fields& fields) {
    fields("collectionScroll", collectionScroll)("collectionCell", collectionCell);
    fields("collectionSelectedAircraftImage", collectionSelectedAircraftImage);
    fields("collectionSelectedPaintJobImage", collectionSelectedPaintJobImage);
    fields("collectionSelectedAircraftWinsText", collectionSelectedAircraftWinsText);
    fields("collectionSelectedAircraftTotalBattlesText", collectionSelectedAircraftTotalBattlesText);
    fields("attributesPanel", attributesPanel)("paintJobFrame", paintJobFrame);
}

void PlayerProfileCollectionTab::Setup(const ScreenServices& services, const MetagameProfile& profile) {
    const AircraftData& catalogue = services.configs.Aircrafts();
    highest = catalogue.GetAttributesMaxValues();
    // Entries copy the owned aircraft but only point to its model in the catalogue, so Setup must
    // run again if the catalogue is replaced.
    entries.clear();
    for (auto& owned : profile.aircrafts) {
        const Aircraft* model = catalogue.GetAircraftById(owned.aircraftId);
        // Aircraft that the catalogue doesn't know get no row. Thanks to this, model is never null
        // in an entry, and GetCellView and ShowSelected use it unchecked.
        if (!model) continue;
        entries.push_back({owned, model, ProfileAircraft::Attributes(profile, owned, services.configs),
                           ProfileAircraft::WornPaintJob(profile, owned.aircraftId, services.collections.paintJobs)});
    }
    // The selection survives an update as long as its aircraft still has an entry. Otherwise, as
    // on the first call, it falls to the first entry.
    const bool known = std::ranges::any_of(entries, [&](auto& entry) { return entry.owned.aircraftId == selectedId; });
    if (!known) selectedId = entries.empty() ? "" : entries.front().owned.aircraftId;
    // Comes after entries and selectedId are set, because the list's callbacks read both.
    collectionScroll->SetSource(this);
    collectionScroll->Reload();
    // Needed even if the selection is the same as before, since the panel still shows numbers from
    // the previous entries.
    Select(selectedId);
}

Engine::RecyclingListCell* PlayerProfileCollectionTab::GetCellView(Engine::RecyclingList& list, int dataIndex, int) {
    const Entry& entry = entries[size_t(dataIndex)];
    auto& cell = list.TakeCell(*collectionCell);
    cell.Setup(*entry.model, entry.paintJob, entry.attributes.GetAircraftPower(), entry.model->id == selectedId);
    // The handler asks the cell for its id at the time of the click, so it selects the aircraft
    // that the row shows then. The subscription is stored in the cell and overwritten whenever the
    // cell is filled.
    cell.clicked = cell.cellButton->OnClick.Subscribe([this, &cell] {
        FeedbackManager::PlayGeneralToggleSwitch();
        Select(cell.AircraftId());
    });
    return &cell;
}

void PlayerProfileCollectionTab::Select(const std::string& aircraftId) {
    selectedId = aircraftId;
    const auto entry = std::ranges::find(entries, selectedId, [](auto& one) { return one.owned.aircraftId; });
    ShowSelected(entry == entries.end() ? nullptr : &*entry);
    // Only visible rows are updated here, as the others get their frame from selectedId in
    // GetCellView. The loop doesn't run if FirstVisible is negative.
    for (int i = collectionScroll->FirstVisible(); i >= 0 && i <= collectionScroll->LastVisible(); ++i) {
        auto* cell = dynamic_cast<PlayerProfileCollectionCell*>(collectionScroll->CellAt(i));
        if (cell) cell->SetSelected(cell->AircraftId() == selectedId);
    }
}

// A null entry hides the image, attributes and frame, puts dashes in the texts and returns before
// anything is read from it.
void PlayerProfileCollectionTab::ShowSelected(const Entry* entry) {
    collectionSelectedAircraftImage->Owner().SetActive(entry != nullptr);
    attributesPanel->Owner().SetActive(entry != nullptr);
    paintJobFrame->SetActive(entry && entry->paintJob);
    collectionSelectedAircraftWinsText->SetText(entry ? FormatUtils::FormatInteger(entry->owned.wins) : "-");
    collectionSelectedAircraftTotalBattlesText->SetText(
        entry ? FormatUtils::FormatInteger(entry->owned.wins + entry->owned.losses) : "-");
    if (!entry) return;

    collectionSelectedAircraftImage->SetPicture(PaintedThumbnail(entry->model->prefabIdentifier, entry->paintJob));
    // Without a paint job the old picture stays set, but its frame was hidden above.
    if (entry->paintJob) collectionSelectedPaintJobImage->SetPicture(entry->paintJob->ThumbnailReference());
    attributesPanel->SetAircraft(*entry->model, std::nullopt);
    attributesPanel->SetState(AircraftAttributesPanel::State::None);
    attributesPanel->attributes->SetAttributes(entry->attributes, {}, highest);
}

}  // namespace Stratolance
