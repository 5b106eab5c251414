/*
 * Shows a squad's aircraft in its slots and reports which slot was clicked. The squad view maps a
 * slot name to its item, and updates, highlights and clicks all go through that lookup. Clicks are
 * subscribed while the view is enabled and dropped when it is disabled; a click raises OnSelect
 * but changes no highlight, which is left to the listener.
 */
#include "screens/arena/ArenaSquadSlots.h"

#include "core/audio/FeedbackManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/economy/CurrenciesData.h"
#include "screens/common/TopBarViewController.h"
#include "screens/customization/WornPaint.h"

namespace Stratolance {

const Engine::RegisterComponents<ArenaSquadSlotItem, ArenaSquadSlotsView> registered;

void ArenaSquadSlotItem::Describe(Engine::Fields& fields) {
    fields("slotButton", slotButton)("aircraftImage", aircraftImage)("rarityImage", rarityImage);
    fields("emptySlotImage", emptySlotImage)("highlightImage", highlightImage)("nameLabel", nameLabel);
}

void ArenaSquadSlotItem::UpdateSlotItem(const ScreenServices& services, const std::string& aircraftId) {
    const Aircraft* aircraft = services.configs.Aircrafts().GetAircraftById(aircraftId);
    emptySlotImage->Owner().SetActive(!aircraft);
    aircraftImage->Owner().SetActive(aircraft != nullptr);
    nameLabel->SetText(aircraft ? aircraft->GetNameLocalized() : "");
    rarityImage->Owner().SetActive(aircraft && services.configs.IsNewEconomyOn());
    // Without an aircraft the slot already shows as free, with no name or rarity. The lines below
    // read the aircraft, so they must stay behind this check.
    if (!aircraft) return;
    rarityImage->SetColor(services.configs.Currencies().RarityColor(aircraft->rarity));
    aircraftImage->SetPicture(PaintedThumbnail(aircraft->prefabIdentifier,
                                               WornPaint(services.caches, services.collections, aircraftId).paintJob));
}

void ArenaSquadSlotsView::Describe(Engine::Fields& fields) {
    fields("frontTop", frontTop)("frontBottom", frontBottom);
    fields("rearTop", rearTop)("rearMiddle", rearMiddle)("rearBottom", rearBottom);
}

ArenaSquadSlotItem& ArenaSquadSlotsView::GetSlotByName(ArenaSquadSlotName slot) const {
    using enum ArenaSquadSlotName;
    switch (slot) {
        case FrontTop:
            return *frontTop;
        case FrontBottom:
            return *frontBottom;
        case RearTop:
            return *rearTop;
        case RearMiddle:
            return *rearMiddle;
        // Takes RearBottom and any value outside the enum, so that a reference is returned in
        // every case.
        default:
            return *rearBottom;
    }
}

void ArenaSquadSlotsView::OnEnable() {
    // Enabling the view again starts with no slot highlighted, whatever was selected before.
    HighlightAllSlots(false);
    for (ArenaSquadSlotName name : AllSlots) {
        clicks += GetSlotByName(name).slotButton->OnClick.Subscribe([this, name] {
            FeedbackManager::PlayGeneralButton();
            OnSelect(ArenaSquadSlotName(name));
        });
    }
}

void ArenaSquadSlotsView::UpdateSquad(const ScreenServices& services, const SquadInfo& squad) {
    // Touches only slots present in squad.slots. To show a slot as free, the squad needs an entry
    // for it with an empty aircraftId; a slot that is left out keeps its previous aircraft on
    // screen.
    for (auto& [name, slot] : squad.slots) GetSlotByName(name).UpdateSlotItem(services, slot.aircraftId);
}

void ArenaSquadSlotsView::HighlightAllSlots(bool on) {
    for (ArenaSquadSlotName name : AllSlots) HighlightSlot(name, on);
}

}  // namespace Stratolance
