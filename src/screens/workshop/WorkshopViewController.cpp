/*
 * Holds the workshop's tabs together and keeps them in step with the selected aircraft. A click on
 * a tab, or a call such as ShowDecals, goes through ChangeTab to OnTabSelected, and the controller
 * then lets the tab presenter create or show the matching view controller. A change in the
 * aircraft cache takes the other way: tabs that depend on the aircraft are dropped if hidden and
 * remade if open. The creation callbacks are registered in the constructor, before Present selects
 * the first tab.
 */
#include "screens/workshop/WorkshopViewController.h"

#include "core/audio/AudioManager.h"
#include "data/RemoteConfigCollection.h"
#include "metagame/aircraft/MetagameAircraftRequestor.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "screens/common/EventUtils.h"
#include "screens/common/PurchaseUtils.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/customization/CustomizationViewController.h"
#include "screens/customization/WornPaint.h"
#include "screens/hangar/scene/HangarController.h"
#include "screens/stars/StarUpViewController.h"
#include "screens/workshop/AircraftStoreViewController.h"
#include "screens/workshop/UpgradeStoreViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<WorkshopView> registered;

void WorkshopView::Describe(Engine::Fields& fields) {
    TopBarView::Describe(fields);
    fields("aircraftsTab", aircraftsTab)("customizationTab", customizationTab)("starUpTab", starUpTab);
    fields("upgradesTab", upgradesTab)("container", container);
    fields("upgradesTabEventOverlay", upgradesTabEventOverlay)("upgradesTabTagText", upgradesTabTagText);
}

void WorkshopView::OnCreate() {
    for (auto& each : {aircraftsTab, customizationTab, starUpTab, upgradesTab}) {
        // The handler uses the tab that it receives and not the loop variable, which refers to a
        // temporary list.
        each->OnClick.Add([this](Tab& clicked) { ChangeTab(clicked.TabId()); });
    }
}

void WorkshopView::ChangeTab(const std::string& tabId) {
    // Choosing the open tab again has no effect, so listeners hear about real changes only. The
    // new id is stored before they are called, so a nested call with the same id ends here.
    if (tabId == tab) return;
    tab = tabId;
    for (auto& each : {aircraftsTab, customizationTab, starUpTab, upgradesTab}) {
        each->SetIsSelected(each->TabId() == tabId);
    }
    OnTabSelected(std::string(tabId));
}

void WorkshopView::SetEventTags(const std::optional<JetRushConfig>& jetRush) {
    const bool isOn = jetRush && jetRush->IsAvailable();
    upgradesTabEventOverlay->SetActive(isOn);
    if (isOn) upgradesTabTagText->SetText(EventUtils::GetJetRushTagText(jetRush, false, false));
}

WorkshopViewController::WorkshopViewController(const ScreenServices& services)
    : TopBarViewControllerImplementation(services, "workshop"),
      tabPresenter(*this, *view->container),
      currentAircraftId(caches.aircrafts->SelectedAircraftId()) {
    // The callback reads currentAircraftId when the tab is created, not when it is registered, so
    // the store begins with the aircraft that is selected by then.
    tabPresenter.AddCreateViewControllerAction(WorkshopView::TabAircrafts, [this](auto&) {
        return factory.CreateAircraftStoreViewController(currentAircraftId);
    });
    tabPresenter.AddCreateViewControllerAction(WorkshopView::TabUpgrades,
                                               [this](auto&) { return factory.CreateUpgradeStoreViewController(); });
    tabPresenter.AddCreateViewControllerAction(WorkshopView::TabCustomization,
                                               [this](auto&) { return factory.CreateCustomizationViewController(); });
    tabPresenter.AddCreateViewControllerAction(WorkshopView::TabStarUp,
                                               [this](auto&) { return factory.CreateStarUpViewController(); });
    view->starUpTab->Owner().SetActive(configs.IsNewEconomyOn());
}

void WorkshopViewController::Present() {
    TopBarViewControllerImplementation::Present();
    subscriptions += view->OnTabSelected.Subscribe([this](const std::string& tabId) { HandleTabSelected(tabId); });
    subscriptions += caches.player->AddCacheObserverCallback([this](const MetagamePlayerCache& player) {
        // The event tags stay untouched until the player has completed this onboarding step.
        if (!player.HasCompletedOnboardingStep("HighlightClaimUpgradeStep")) return;
        view->SetEventTags(configs.Events().JetRushConfig(player.Server()));
    });
    subscriptions += caches.aircrafts->AddCacheObserverCallback(
        [this](const MetagameAircraftsCache& aircrafts) { HandleAircraftUpdated(aircrafts); }, true);
    // Must come after the subscription to OnTabSelected. Otherwise nobody would hear of the first
    // tab and its content would not be created.
    view->ChangeTab(view->initialTab);
}

void WorkshopViewController::Dismiss() {
    TopBarViewControllerImplementation::Dismiss();
    AudioManager::SendAudioEvent(AudioEvents::CameraBack);
    if (formerAircraftId.empty()) return;
    // Has to happen before the request below. A change of the selected aircraft would otherwise
    // reach HandleAircraftUpdated, which would work on tabs that no longer exist.
    subscriptions.Clear();  // the tabs are gone already
    requestors->aircraft->SelectAircraft(formerAircraftId);
}

void WorkshopViewController::HandleTabSelected(const std::string& tabId) {
    // Opening any tab but customization drops this id, and Dismiss then leaves the selected
    // aircraft as it is.
    if (tabId != WorkshopView::TabCustomization) formerAircraftId.clear();
    tabPresenter.HandleTabSelection(tabId);
    OnTabChanged();
}

void WorkshopViewController::ShowDecals() {
    if (auto* customization = OpenCustomization()) customization->HandleDecalTabClick();
}
void WorkshopViewController::ShowPaintJobs(const std::string& paintJobId) {
    if (auto* customization = OpenCustomization()) customization->ShowPaintJob(paintJobId);
}

// ChangeTab reaches the presenter through OnTabSelected before it returns, so the new controller
// can be fetched right after. If the tab was open already, its present controller is returned. The
// result is null if the current controller has another type, which is why the callers test it.
CustomizationViewController* WorkshopViewController::OpenCustomization() {
    view->ChangeTab(WorkshopView::TabCustomization);
    return dynamic_cast<CustomizationViewController*>(tabPresenter.GetCurrentViewController());
}

void WorkshopViewController::HandleAircraftUpdated(const MetagameAircraftsCache& aircrafts) {
    // Compared before the id is overwritten. The new id must be in place before RemakeTab, since
    // the remade tabs and the hangar's jet are based on it.
    const bool isOther = aircrafts.SelectedAircraftId() != currentAircraftId;
    currentAircraftId = aircrafts.SelectedAircraftId();
    // While the customization tab is open, it updates itself when the aircraft's paint or decals change.
    if (isOther || !tabPresenter.IsSelected(WorkshopView::TabCustomization)) {
        RemakeTab(WorkshopView::TabCustomization);
    }
    // With the same aircraft, the upgrade tab needs no remaking, as it observes the caches itself.
    // If another aircraft is selected while the upgrades are open, customization and star-up are
    // dismissed, and the upgrade tab is remade.
    if (!isOther) return;
    RemakeTab(WorkshopView::TabUpgrades);
    RemakeTab(WorkshopView::TabStarUp);
}

void WorkshopViewController::RemakeTab(const std::string& tabId) {
    // A hidden tab is just dismissed. Its creation callback builds it again when the player next
    // opens it.
    if (!tabPresenter.IsSelected(tabId)) return tabPresenter.DismissTab(tabId);
    // The player may be in the shop, which can be presented on the tab.
    remaking.Stop();
    // The id is captured by value, because the routine can run long after this call has returned.
    remaking = view->StartRoutine(WaitUntilNoViewIsPresented([this, tabId] {
        // Read before the tab is remade, since this controller is replaced then. The answer is
        // kept as a plain bool, so that the new tab can open on the paint jobs again.
        const auto* before = dynamic_cast<CustomizationViewController*>(tabPresenter.GetCurrentViewController());
        const bool showedPaintJobs = before && before->ShowsPaintJobs();
        if (HangarController* hangar = HangarController::Find()) {
            hangar->HangarJet->ChangeJet(CustomizationUtils::GetAircraftModel(configs, currentAircraftId),
                                         WornPaint(caches, collections, currentAircraftId));
        }
        tabPresenter.RemakeTab(tabId);
        if (showedPaintJobs) ShowPaintJobs();
    }));
}

}  // namespace Stratolance
