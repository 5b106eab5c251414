#pragma once

#include "data/aircraft/AircraftData.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftAttributesPanel.h"
#include "screens/workshop/AircraftItem.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

class AircraftStoreView final : public TopBarView {
public:
    Engine::Ref<AircraftAttributesPanel> attributesPanel;
    Engine::Ref<ScrollViewSelection> scrollView;
    Engine::Ref<AircraftItem> itemPrefab;

    void Describe(Engine::Fields& fields) override;
};

/// All aircraft of the game, the chosen one on the stand: the player compares it with his own, buys it, or flies it from
/// now on.
class AircraftStoreViewController final : public TopBarViewControllerImplementation<AircraftStoreView> {
public:
    explicit AircraftStoreViewController(const ScreenServices& services);

private:
    void Present() override;
    void Dismiss() override;

    void MakeCards();
    void RefreshCards();
    void SetupAircraft();
    void Refresh();
    void HandleItemClicked(const std::string& aircraftId);
    void HandlePurchaseAircraftClick();
    void HandleEquipAircraftClick();

    const Aircraft& Current() const { return *orderedAircrafts[currentAircraftIndex]; }
    bool IsLocked(const Aircraft& aircraft) const;
    /// One of a higher tier that he could buy now.
    bool ShouldNotifyItem(const Aircraft& aircraft) const;
    AircraftAttributes CurrentAttributes(const Aircraft& aircraft) const;

    AircraftData::AircraftList orderedAircrafts;
    size_t currentAircraftIndex = 0;
    std::vector<AircraftItem*> cards;
    /// A purchase waits for the server's answer.
    bool buying = false;
};

}  // namespace Stratolance
