#pragma once

#include "data/aircraft/AircraftData.h"
#include "engine/world/Task.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "screens/workshop/AircraftItem.h"
#include "ui/framework/AttachableViewController.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

class AircraftStoreView final : public AttachableView {
public:
    Engine::Ref<AircraftAttributesPanel> attributesPanel;
    Engine::Ref<ScrollViewSelection> scrollView;
    Engine::Ref<AircraftItem> itemPrefab;
    /// Explains shards. Visible if aircraft are bought with them.
    Engine::Ref<Engine::Button> infoButton;

    void Describe(Engine::Fields& fields) override;
};

/// Workshop tab with all aircraft. The hangar shows the aircraft that the player is looking at. They can compare it
/// with their own aircraft, buy it, or select it for their matches.
class AircraftStoreViewController final : public AttachableViewControllerImplementation<AircraftStoreView>,
                                          private ScreenServices {
public:
    /// Begins with this aircraft, or with the aircraft that the player has selected if the id is empty.
    AircraftStoreViewController(const ScreenServices& services, const std::string& initialAircraftId);

private:
    void Present() override;
    void Dismiss() override;
    void HandleShown();
    void HandleHidden();
    void MakeRoomForPanel();

    void MakeCards();
    void RefreshCards();
    void SetupAircraft();
    void Refresh();
    void RefreshIfShown();
    void UpdateJetPrefab(const std::string& aircraftId);
    /// Shows when the aircraft will be available, or which rank the player needs for it.
    void ShowLocked(const Aircraft& aircraft);
    /// Compares the attributes of the shown aircraft with those of the aircraft that the player has selected for
    /// matches.
    void ShowAttributes();
    void ShowMaxAttributes();
    void HandleItemClicked(const std::string& aircraftId);
    void HandleItemSelected(size_t index);
    void HandlePurchaseAircraftClick();
    void HandleEquipAircraftClick();

    AircraftData::AircraftList ListAircrafts() const;
    void ChooseCurrent(const std::string& aircraftId);
    /// Updates the cards if new aircraft were announced or became available in the meantime.
    void FollowCalendar();
    int CountLocked() const;
    const Aircraft& Current() const { return *orderedAircrafts[currentAircraftIndex]; }
    bool IsLocked(const Aircraft& aircraft) const;
    /// True if the card gets a badge, because the player can buy the aircraft now. Without the new economy (see
    /// RemoteConfigCollection::IsNewEconomyOn), only aircraft above the player's tier get a badge.
    bool ShouldNotifyItem(const Aircraft& aircraft) const;
    AircraftAttributes CurrentAttributes(const Aircraft& aircraft) const;
    AircraftAttributes MaxLevelAttributes(const Aircraft& aircraft) const;

    // Aircraft models that are downloaded after the game itself
    Engine::Task<> CheckDownloads();
    bool IsDownloading(const Aircraft& aircraft) const { return !aircraftsDownloaded && aircraft.tier > 2; }

    AircraftData::AircraftList orderedAircrafts;
    size_t currentAircraftIndex = 0;
    /// Number of locked aircraft when the cards were last updated.
    int lockedCards = 0;
    std::vector<AircraftItem*> cards;
    Engine::Subscriptions whileShown;
    /// True while a purchase waits for the server's answer.
    bool buying = false;
    bool aircraftsDownloaded = true;
};

}  // namespace Stratolance
