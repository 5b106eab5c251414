#pragma once

#include "data/aircraft/AircraftData.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "screens/arena/ArenaSquadSlots.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "screens/workshop/AircraftItem.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

class ArenaSquadView final : public TopBarView {
public:
    Engine::Ref<VerticalScrollViewSelection> aircraftScroller;
    Engine::Ref<AircraftItem> itemTemplate;
    Engine::Ref<AircraftAttributesPanel> attributesPanel;
    /// Buttons that add the selected aircraft to the squad or remove it. At most one of them is visible.
    Engine::Ref<Engine::Button> addButton, removeButton;
    Engine::Ref<ArenaSquadSlotsView> squadSlots;
    Engine::Ref<Engine::Text> helperText, squadPowerText;

    void Describe(Engine::Fields& fields) override;
};

/// Lets the player choose which of their aircraft fight in the arena, and in which slots.
class ArenaSquadViewController final : public TopBarViewControllerImplementation<ArenaSquadView> {
public:
    explicit ArenaSquadViewController(const ScreenServices& services);

private:
    void Present() override;
    AircraftData::AircraftList OwnedAircrafts() const;
    void HandleAircraftsChanged();
    void MakeCards();
    void OnSquadUpdated();
    void SelectAircraftOnScroller(const std::string& aircraftId);
    void SetAircraftAttributesOnPanel();
    void SetAttributesPanelAction();
    void AddSelectedAircraftToSquad();
    void PutIntoSlot(ArenaSquadSlotName slot, const Aircraft& aircraft);
    void RemoveSelectedAircraftFromSquad();
    void OnSelectSquadSlot(ArenaSquadSlotName slot);
    void ShowErrorMessage(const std::string& message) { wireframe.DisplayToast(message, 2, 0.2f); }

    SquadInfo Squad() const;
    const Aircraft* SelectedAircraft() const { return aircrafts.empty() ? nullptr : aircrafts[currentAircraftIndex]; }

    /// Aircraft that the player owns, in display order.
    AircraftData::AircraftList aircrafts;
    std::vector<AircraftItem*> cards;
    size_t currentAircraftIndex = 0;
    /// The slot that was tapped first. Its aircraft moves to the slot that is tapped next.
    std::optional<ArenaSquadSlotName> selectedSlot;
};

}  // namespace Stratolance
