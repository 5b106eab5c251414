/*
 * Takes the player through their first aircraft upgrade: the workshop, its upgrades tab, a tour of
 * the parts, then buying and claiming. The steps are chained by name: ListenFor and HasCompleted
 * refer to an earlier step by a string, which must change along with that step's name. Progress
 * also comes from the pending deliveries cache, where a started delivery ends the purchase steps
 * and a claimed one ends the claim step. Those events also carry other item types, so handlers
 * compare them with AircraftUpgradeType first.
 */
#include "screens/onboarding/steps/WorkshopSteps.h"

#include "data/RemoteConfigCollection.h"
#include "engine/ui/Tween.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "screens/onboarding/OnboardingInfoViewController.h"

namespace Stratolance {

const RegisterSteps<IntroduceWorkshopStep, HighlightUpgradeStep, ScrollUpgradesStep, IntroduceUpgradesStep,
                    HighlightPurchaseUpgradeInstructionsStep, HighlightPurchaseUpgradeStep, HighlightClaimUpgradeStep>
    registered;

static constexpr const char* AircraftUpgradeType = "AircraftUpgrade";

// IntroduceWorkshopStep

void IntroduceWorkshopStep::ExecuteStep() {
    // A player who has already claimed an upgrade doesn't need the introduction.
    if (HasCompleted("HighlightClaimUpgradeStep")) return Completed();
    ShowSoon();
}

void IntroduceWorkshopStep::Show() {
    Say({DialogCharacterType::AdmiralX},
        {"tutorialIntroduceWorkshopStepDialog1", "tutorialHighlightUpgradeInstructionsStepDialog1"});
}

// HighlightUpgradeStep

void HighlightUpgradeStep::Listen() {
    ListenFor("IntroduceWorkshopStep");
    listening += screen->OnTabChanged.Subscribe([this] {
        // Any change of tab removes the highlight, but the step itself stays open until an upgrade
        // is claimed.
        if (screen && screen->View()) HighlightOf(*screen->View()->upgradesTab).SetActive(false);
    });
    listening += OnboardingController().Caches().pendingDeliveries->OnDeliveryClaimed.Subscribe(
        [this](const std::string& itemType) {
            if (itemType != AircraftUpgradeType) return;
            LightWayBack();
            Completed();
        });
}

void HighlightUpgradeStep::ExecuteStep() {
    if (HasCompleted("HighlightClaimUpgradeStep")) return Completed();
    if (HasCompleted("IntroduceWorkshopStep")) ShowSoon();
}

void HighlightUpgradeStep::Show() {
    Tab& upgrades = *screen->View()->upgradesTab;
    if (!upgrades.IsSelected()) HighlightOf(upgrades).SetActive(true);
}

// ScrollUpgradesStep

void ScrollUpgradesStep::UnregisterViewCallbacks(ViewController& viewController) {
    // The routine was started on the onboarding controller, not on the screen, so it has to be
    // stopped here when the step lets go of its view. A tour stopped halfway doesn't reach the
    // Completed call at its end.
    scrolling.Stop();
    ScreenStep::UnregisterViewCallbacks(viewController);
}

void ScrollUpgradesStep::Show() {
    scrolling = OnboardingController().StartRoutine(ScrollUpgrades());
}

// Keeps its own reference to the view and checks it after each wait, because the view can be
// destroyed in the meantime. The overlay is switched on while transparent and switched off after
// fading out, so it neither pops up nor vanishes abruptly.
Engine::Routine ScrollUpgradesStep::ScrollUpgrades() {
    constexpr float FadeDuration = 0.3f, Pause = 1, Way = 3;
    const Engine::Ref<UpgradeStoreView> view = screen->View();
    view->storeOverlay->Owner().SetActive(true);
    view->storeOverlay->SetAlpha(0);
    Engine::Fade(*view->storeOverlay, 1, FadeDuration);
    // Goes from the last part to the first. The decrement sits in the condition because an
    // unsigned index would never fall below zero.
    for (size_t i = view->parts.size(); i-- > 0;) {
        ButtonHighlight& highlight = HighlightOf(*view->parts[i]);
        highlight.SetActive(true);
        // The last part, shown first, gets one second, and the others share three. With 7 parts
        // that is 1 s and then 6 times 0.5 s, 4 s in total. A single part takes the first branch,
        // so there is no division by zero.
        co_await Engine::Seconds{i + 1 == view->parts.size() ? Pause : Way / float(view->parts.size() - 1)};
        if (!view) co_return;
        HighlightOf(*view->parts[i]).SetActive(false);
    }
    Engine::Fade(*view->storeOverlay, 0, FadeDuration);
    co_await Engine::Seconds{FadeDuration};
    if (!view) co_return;
    view->storeOverlay->Owner().SetActive(false);
    Completed();
}

void IntroduceUpgradesStep::Show() {
    auto popup = OnboardingController().ViewFactory().CreateOnboardingInfoViewController(
        "upgradeScreen", {"upgradeOnboardingPhrase1"}, 1);
    // Subscribing must come before presenting, since the popup is moved away in the next
    // statement.
    listening += popup->AfterDismiss.Subscribe([this] { Completed(); });
    screen->PresentViewController(std::move(popup));
}

// UpgradePartStep

Engine::Button* UpgradePartStep::Target() const {
    // The first usable button with a visible badge wins over earlier ones without. If row 1 is
    // disabled, row 2 usable and row 3 usable with a badge, the result is row 3; without that
    // badge it is row 2.
    if (!screen || !screen->View()) return nullptr;
    Engine::Button* first = nullptr;
    for (auto& row : screen->View()->parts) {
        Engine::Button& button = *row->actionButton;
        if (!button.Owner().ActiveInHierarchy() || !button.CanInteract()) continue;
        if (row->badgeObject->Owner().ActiveSelf()) return &button;
        if (!first) first = &button;
    }
    return first;
}

// Clears every row instead of asking Target again, because an upgrade can change which button
// Target returns, and the old one would stay lit.
void UpgradePartStep::ClearHighlights() {
    if (!screen || !screen->View()) return;
    for (auto& row : screen->View()->parts) {
        if (row) HighlightOf(*row->actionButton).SetActive(false);
    }
}

void UpgradePartStep::ListenForUpgrade(Engine::Event<const std::string&>& event) {
    listening += event.Subscribe([this](const std::string& itemType) {
        if (itemType == AircraftUpgradeType) Completed();
    });
}

// HighlightPurchaseUpgradeInstructionsStep

void HighlightPurchaseUpgradeInstructionsStep::Listen() {
    ListenFor("ScrollUpgradesStep");
    // A player who buys an upgrade unprompted no longer needs the explanation, so the purchase
    // completes this step too.
    ListenForUpgrade(OnboardingController().Caches().pendingDeliveries->OnDeliveryStarted);
}

void HighlightPurchaseUpgradeInstructionsStep::ExecuteStep() {
    if (HasCompleted("ScrollUpgradesStep")) ShowSoon();
}

void HighlightPurchaseUpgradeInstructionsStep::Show() {
    Engine::Button* target = Target();
    // Without a usable button there is nothing to point at, so the dialog is left out and the step
    // stays open.
    if (!target) return;
    const char* text = OnboardingController().ConfigCollection().IsNewEconomyOn()
                           ? "tutorialInstantUpgradeInstructions"
                           : "tutorialHighlightPurchaseUpgradeInstructionsStepDialog1";
    Instruct(DialogCharacterType::AdmiralX, {text}, HighlightOf(*target));
}

// HighlightPurchaseUpgradeStep

void HighlightPurchaseUpgradeStep::Listen() {
    ListenFor("HighlightPurchaseUpgradeInstructionsStep");
    ListenForUpgrade(OnboardingController().Caches().pendingDeliveries->OnDeliveryStarted);
}

void HighlightPurchaseUpgradeStep::ExecuteStep() {
    if (HasCompleted("HighlightPurchaseUpgradeInstructionsStep")) ShowSoon();
}

void HighlightPurchaseUpgradeStep::Show() {
    if (Engine::Button* target = Target()) HighlightOf(*target).SetActive(true);
}

void HighlightPurchaseUpgradeStep::Completed() {
    ClearHighlights();
    UpgradePartStep::Completed();
}

// HighlightClaimUpgradeStep

void HighlightClaimUpgradeStep::Listen() {
    auto& deliveries = *OnboardingController().Caches().pendingDeliveries;
    listening += deliveries.OnDeliveryReady.Subscribe([this](const std::string& itemType) {
        // An upgrade may become ready while the workshop is closed. In that case nothing happens
        // here.
        if (itemType == AircraftUpgradeType && screen) ExecuteStep();
    });
    ListenForUpgrade(deliveries.OnDeliveryClaimed);
}

// Looks at the selected aircraft only: a claimable upgrade of another one doesn't light up a
// button here. With no aircraft, no delivery or one still under way, the step waits for
// OnDeliveryReady.
void HighlightClaimUpgradeStep::ExecuteStep() {
    const MetagameCacheCollection& caches = OnboardingController().Caches();
    const MetagameAircraft* aircraft = caches.aircrafts->SelectedAircraft();
    const auto delivery =
        aircraft ? caches.pendingDeliveries->GetAircraftPendingDelivery(aircraft->aircraftId) : nullptr;
    if (delivery && delivery->isClaimable) ShowSoon();
}

void HighlightClaimUpgradeStep::Show() {
    if (Engine::Button* target = Target()) HighlightOf(*target).SetActive(true);
}

void HighlightClaimUpgradeStep::Completed() {
    ClearHighlights();
    UpgradePartStep::Completed();
}

}  // namespace Stratolance
