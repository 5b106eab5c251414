/*
 * Shows a popup of aircraft cards in a scroll view and reports the player's choice to whoever
 * opened it. The view holds the widgets and the controller the selection. The outcome arrives
 * through the confirm handler or through Cancelled.
 */
#pragma once

#include "data/aircraft/AircraftData.h"
#include "screens/common/TopBarViewController.h"
#include "screens/workshop/AircraftItem.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/scroll/ScrollViewSelection.h"

namespace Stratolance {

class PaintJob;
struct PaintJobConfig;

class BattlePassAircraftSelectorPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> confirmButton, cancelButton, closeButton, backdrop;

    void Setup(const std::string& paintJobName);
    // Dereferences the field, so it must be bound before the controller asks for it.
    ScrollViewSelection& ScrollView() const { return *scrollView; }
    AircraftItem& ItemPrefab() const { return *itemPrefab; }

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> description;
    Engine::Ref<ScrollViewSelection> scrollView;
    Engine::Ref<AircraftItem> itemPrefab;
};

/// Lets the player choose the aircraft for which they claim a paint job.
class BattlePassAircraftSelectorPopupViewController final
    : public ViewControllerImplementation<BattlePassAircraftSelectorPopupView>,
      private ScreenServices {
public:
    using ConfirmHandler = std::function<void(const std::string& aircraftId)>;

    BattlePassAircraftSelectorPopupViewController(const ScreenServices& services, const PaintJobConfig& paintJob,
                                                  ConfirmHandler onConfirm);

    // Raised by Back just before the popup closes. OnConfirm doesn't raise it.
    Engine::Event<> Cancelled;

private:
    void Present() override;
    void Back() override;
    void SetupAircrafts(const std::string& paintJobId);
    void RefreshAircraftsList();
    void HandleItemClicked(const std::string& aircraftId);
    void SelectAircraft(int index);
    void OnConfirm();

    /// Paint job that the pictures of the aircraft show.
    const PaintJob* looks;
    // Receives the id of the chosen aircraft, before the popup closes.
    ConfirmHandler onConfirm;
    // Filled and sorted once in the constructor. Later steps rely on this order not changing.
    AircraftData::AircraftList orderedAircrafts;
    // Index into both orderedAircrafts and cards. Stays 0 when there is nothing to choose.
    int currentAircraftIndex = 0;
    // Empty until Present draws the list, then parallel to orderedAircrafts.
    std::vector<AircraftItem*> cards;
};

}  // namespace Stratolance
