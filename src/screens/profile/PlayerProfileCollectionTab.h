#pragma once

#include "engine/ui/RecyclingList.h"
#include "metagame/player/MetagameProfile.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"

namespace Stratolance {

class PaintJob;

/// Row of an aircraft that the player owns.
class PlayerProfileCollectionCell final : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 120;

    Engine::Ref<Engine::Button> cellButton;
    /// Used by the list that contains the cell, to handle clicks on it.
    Engine::Subscription clicked;

    /// power includes the upgrades and cosmetics that the aircraft has in the profile. paintJob is null if the aircraft
    /// wears its original colours.
    void Setup(const Aircraft& model, const PaintJob* paintJob, int64_t power, bool selected);
    void SetSelected(bool selected) { selectedFrame->SetActive(selected); }
    const std::string& AircraftId() const { return aircraftId; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> aircraftImage;
    Engine::Ref<Engine::Text> aircraftName, aircraftTier, aircraftPower;
    Engine::Ref<Engine::Entity> selectedFrame;
    std::string aircraftId;
};

/// Profile tab with all aircraft of a player, and the attributes of the selected one.
class PlayerProfileCollectionTab final : public Engine::Component, private Engine::IRecyclingListSource {
public:
    void Setup(const ScreenServices& services, const MetagameProfile& profile);
    void Select(const std::string& aircraftId);

    void Describe(Engine::Fields& fields) override;

private:
    struct Entry {
        MetagameAircraft owned;
        const Aircraft* model;
        AircraftAttributes attributes;
        /// Null if the aircraft wears its original colours.
        const PaintJob* paintJob;
    };

    int GetNumberOfCells(Engine::RecyclingList&) override { return int(entries.size()); }
    float GetCellViewSize(Engine::RecyclingList&, int) override { return PlayerProfileCollectionCell::Height; }
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int dataIndex, int) override;
    void ShowSelected(const Entry* entry);

    Engine::Ref<Engine::RecyclingList> collectionScroll;
    Engine::Ref<PlayerProfileCollectionCell> collectionCell;
    Engine::Ref<Engine::Image> collectionSelectedAircraftImage, collectionSelectedPaintJobImage;
    /// Frame around the paint job of the selected aircraft.
    Engine::Ref<Engine::Entity> paintJobFrame;
    Engine::Ref<Engine::Text> collectionSelectedAircraftWinsText, collectionSelectedAircraftTotalBattlesText;
    Engine::Ref<AircraftAttributesPanel> attributesPanel;

    std::vector<Entry> entries;
    /// Highest value of each attribute among all aircraft in the game. The bars are full at this value.
    AircraftAttributes highest;
    /// Id of the selected aircraft. Kept when the profile is updated.
    std::string selectedId;
};

}  // namespace Stratolance
