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
    /// To what shards are, where they buy aircraft.
    Engine::Ref<Engine::Button> infoButton;

    void Describe(Engine::Fields& fields) override;
};

/// All aircraft of the game, the chosen one on the stand: the player compares it with his own, buys it, or flies it
/// from now on. A tab of the workshop.
class AircraftStoreViewController final : public AttachableViewControllerImplementation<AircraftStoreView>,
                                          private ScreenServices {
public:
    /// The aircraft is the one to begin with; without one it is the selected one.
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
    /// What the player has to wait for, or to become.
    void ShowLocked(const Aircraft& aircraft);
    /// Beside those of the aircraft that he flies.
    void ShowAttributes();
    void ShowMaxAttributes();
    void HandleItemClicked(const std::string& aircraftId);
    void HandleItemSelected(size_t index);
    void HandlePurchaseAircraftClick();
    void HandleEquipAircraftClick();

    AircraftData::AircraftList ListAircrafts() const;
    void ChooseCurrent(const std::string& aircraftId);
    /// While he looks, it announces some and opens others.
    void FollowCalendar();
    int CountLocked() const;
    const Aircraft& Current() const { return *orderedAircrafts[currentAircraftIndex]; }
    bool IsLocked(const Aircraft& aircraft) const;
    /// One of a higher tier that he could buy now.
    bool ShouldNotifyItem(const Aircraft& aircraft) const;
    AircraftAttributes CurrentAttributes(const Aircraft& aircraft) const;
    AircraftAttributes MaxLevelAttributes(const Aircraft& aircraft) const;
    Engine::Color RarityColor(const Aircraft& aircraft) const;

    // Models that come later than the game itself
    Engine::Task<> CheckDownloads();
    bool IsDownloading(const Aircraft& aircraft) const { return !aircraftsDownloaded && aircraft.tier > 2; }

    AircraftData::AircraftList orderedAircrafts;
    size_t currentAircraftIndex = 0;
    /// How many were locked when the cards were drawn.
    int lockedCards = 0;
    std::vector<AircraftItem*> cards;
    Engine::Subscriptions whileShown;
    /// A purchase waits for the server's answer.
    bool buying = false;
    bool aircraftsDownloaded = true;
};

}  // namespace Stratolance
