#pragma once

#include "data/events/EventsData.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/tabs/AttachableViewTabPresenter.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

class CustomizationViewController;
class MetagameAircraftsCache;

/// The frame around the workshop's tabs.
class WorkshopView final : public TopBarView {
public:
    static constexpr const char* TabAircrafts = "Aircrafts";
    static constexpr const char* TabCustomization = "Customization";
    static constexpr const char* TabStarUp = "StarUp";
    static constexpr const char* TabUpgrades = "Upgrades";

    Engine::Ref<Tab> aircraftsTab, customizationTab, starUpTab, upgradesTab;
    /// Where the tabs' own views stand.
    Engine::Ref<Engine::RectTransform> container;
    /// Shown first.
    std::string initialTab = TabAircrafts;
    /// Another one than before.
    Engine::Event<const std::string&> OnTabSelected;

    std::vector<std::string> OnboardingSteps() const override {
        return {"IntroduceWorkshopStep", "HighlightUpgradeStep"};
    }
    /// Nothing happens for the one that is shown.
    void ChangeTab(const std::string& tabId);
    void SetEventTags(const std::optional<JetRushConfig>& jetRush);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Ref<Engine::Entity> upgradesTabEventOverlay;
    Engine::Ref<Engine::Text> upgradesTabTagText;
    std::string tab;
    Engine::Subscriptions clicks;
};

/// Everything that a player does with his aircraft, one tab each: choose and buy, paint, improve.
///     auto workshop = factory.CreateWorkshopViewController();
///     workshop->SetInitialTab(WorkshopView::TabUpgrades);
///     wireframe.PresentViewController(std::move(workshop));
class WorkshopViewController final : public TopBarViewControllerImplementation<WorkshopView> {
public:
    explicit WorkshopViewController(const ScreenServices& services);

    // Before it is presented
    void SetInitialTab(const std::string& tabId) { view->initialTab = tabId; }
    /// At first the selected one.
    void SetInitialAircraftId(const std::string& aircraftId) { currentAircraftId = aircraftId; }

    // Once it is presented
    void ShowDecals();
    /// With one of them in front, if it is named.
    void ShowPaintJobs(const std::string& paintJobId = {});

    /// Raised after a tab was selected.
    Engine::Event<> OnTabChanged;

private:
    void Present() override;
    void Dismiss() override;
    CustomizationViewController* OpenCustomization();
    void HandleTabSelected(const std::string& tabId);
    /// Tabs that show another aircraft's state are made anew.
    void HandleAircraftUpdated(const MetagameAircraftsCache& aircrafts);
    /// The shown one as soon as the player is back at it, others when he comes to them.
    void RemakeTab(const std::string& tabId);

    AttachableViewTabPresenter tabPresenter;
    std::string currentAircraftId;
    Engine::RoutineHandle remaking;
};

}  // namespace Stratolance
