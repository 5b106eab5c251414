#pragma once

#include "data/events/EventsData.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/tabs/AttachableViewTabPresenter.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class CustomizationViewController;
class MetagameAircraftsCache;

/// View of the workshop, with a tab for each of its pages.
class WorkshopView final : public TopBarView {
public:
    static constexpr const char* TabAircrafts = "Aircrafts";
    static constexpr const char* TabCustomization = "Customization";
    static constexpr const char* TabStarUp = "StarUp";
    static constexpr const char* TabUpgrades = "Upgrades";

    Engine::Ref<Tab> aircraftsTab, customizationTab, starUpTab, upgradesTab;
    /// Parent of the tabs' own views.
    Engine::Ref<Engine::RectTransform> container;
    /// Id of the tab that is shown first.
    std::string initialTab = TabAircrafts;
    /// Raised with the tab's id when another tab is selected.
    Engine::Event<const std::string&> OnTabSelected;

    std::vector<std::string> OnboardingSteps() const override {
        return {"IntroduceWorkshopStep", "HighlightUpgradeStep"};
    }
    /// Selects a tab. Does nothing if it is selected already.
    void ChangeTab(const std::string& tabId);
    void SetEventTags(const std::optional<JetRushConfig>& jetRush);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Entity> upgradesTabEventOverlay;
    Engine::Ref<Engine::Text> upgradesTabTagText;
    std::string tab;
};

/// Screen for everything that players do with their aircraft, with tabs to choose and buy, paint and upgrade them.
///     auto workshop = factory.CreateWorkshopViewController();
///     workshop->SetInitialTab(WorkshopView::TabUpgrades);
///     wireframe.PresentViewController(std::move(workshop));
class WorkshopViewController final : public TopBarViewControllerImplementation<WorkshopView> {
public:
    explicit WorkshopViewController(const ScreenServices& services);

    // Call these before presenting the screen
    void SetInitialTab(const std::string& tabId) { view->initialTab = tabId; }
    /// Sets the aircraft that the aircraft tab shows first. The default is the player's selected aircraft.
    void SetInitialAircraftId(const std::string& aircraftId) { currentAircraftId = aircraftId; }

    // Call these after presenting the screen
    void ShowDecals();
    /// Selects the given paint job. If the id is empty, just opens the page with the paint jobs.
    void ShowPaintJobs(const std::string& paintJobId = {});
    /// Selects this aircraft again when the player leaves the workshop, unless they have opened another tab by then.
    void ReturnToAircraft(const std::string& aircraftId) { formerAircraftId = aircraftId; }

    /// Raised after a tab was selected.
    Engine::Event<> OnTabChanged;

private:
    void Present() override;
    void Dismiss() override;
    CustomizationViewController* OpenCustomization();
    void HandleTabSelected(const std::string& tabId);
    /// Recreates the tabs that show the state of the previously selected aircraft.
    void HandleAircraftUpdated(const MetagameAircraftsCache& aircrafts);
    /// Recreates a tab: the open tab as soon as no popup covers it, other tabs when the player next selects them.
    void RemakeTab(const std::string& tabId);

    AttachableViewTabPresenter tabPresenter;
    std::string currentAircraftId, formerAircraftId;
    Engine::RoutineHandle remaking;
};

}  // namespace Stratolance
