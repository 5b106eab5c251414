#pragma once

#include "engine/ui/RecyclingList.h"
#include "metagame/player/MetagameProfile.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"

namespace Stratolance {

/// One of a player's aircraft.
class PlayerProfileCollectionCell final : public Engine::RecyclingListCell {
public:
    static constexpr float Height = 120;

    Engine::Ref<Engine::Button> cellButton;
    /// Of the list that has the cell.
    Engine::Subscription clicked;

    /// With the power that it has in the profile.
    void Setup(const MetagameAircraft& aircraft, const Aircraft& model, int64_t power, bool selected);
    void SetSelected(bool selected) { selectedFrame->SetActive(selected); }
    const std::string& AircraftId() const { return aircraftId; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> aircraftImage;
    Engine::Ref<Engine::Text> aircraftName, aircraftTier, aircraftPower;
    Engine::Ref<Engine::Entity> selectedFrame;
    std::string aircraftId;
};

/// All aircraft of a player, and how strong the chosen one is.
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
        std::string paintJobThumbnail;
    };

    int GetNumberOfCells(Engine::RecyclingList&) override { return int(entries.size()); }
    float GetCellViewSize(Engine::RecyclingList&, int) override { return PlayerProfileCollectionCell::Height; }
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int dataIndex, int) override;
    void ShowSelected(const Entry* entry);

    Engine::Ref<Engine::RecyclingList> collectionScroll;
    Engine::Ref<PlayerProfileCollectionCell> collectionCell;
    Engine::Ref<Engine::Image> collectionSelectedAircraftImage, collectionSelectedPaintJobImage;
    /// Around its paint job.
    Engine::Ref<Engine::Entity> paintJobFrame;
    Engine::Ref<Engine::Text> collectionSelectedAircraftWinsText, collectionSelectedAircraftTotalBattlesText;
    Engine::Ref<AircraftAttributesPanel> attributesPanel;

    std::vector<Entry> entries;
    /// Of all aircraft that there are.
    AircraftAttributes highest;
    /// Stays while the profile changes.
    std::string selectedId;
};

}  // namespace Stratolance
