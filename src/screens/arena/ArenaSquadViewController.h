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
    /// What can be done with the chosen aircraft; at most one of them shows.
    Engine::Ref<Engine::Button> addButton, removeButton;
    Engine::Ref<ArenaSquadSlotsView> squadSlots;
    Engine::Ref<Engine::Text> helperText, squadPowerText;

    void Describe(Engine::Fields& fields) override;
};

/// Where the player chooses which of his aircraft fight in the arena, and from which place.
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
    void RemoveSelectedAircraftFromSquad();
    void OnSelectSquadSlot(ArenaSquadSlotName slot);
    void ShowErrorMessage(const std::string& message) { wireframe.DisplayToast(message, 2, 0.2f); }

    SquadInfo Squad() const;
    const Aircraft* SelectedAircraft() const { return aircrafts.empty() ? nullptr : aircrafts[currentAircraftIndex]; }

    /// The player's own.
    AircraftData::AircraftList aircrafts;
    std::vector<AircraftItem*> cards;
    size_t currentAircraftIndex = 0;
    /// Its aircraft moves to the next slot that is tapped.
    std::optional<ArenaSquadSlotName> selectedSlot;
};

}  // namespace Stratolance
