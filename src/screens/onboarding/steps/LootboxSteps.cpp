/*
 * Leads the player from the hangar to their tutorial lootbox, through opening it, and back. The
 * hangar steps explain and light the button to the boxes; the later ones point at the box, at the
 * button that opens it and at the way back. Whether the player still has the tutorial box decides
 * between showing and completing, and the claim of a lootbox completes the steps that listen for
 * it.
 */
#include "screens/onboarding/steps/LootboxSteps.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"

namespace Stratolance {

const RegisterSteps<HighlightLootboxInstructionsStep, HighlightLootboxStep, ClickTutorialLootboxStep,
                    HighlightUnlockTutorialLootboxStep, ExitLootboxStep>
    registered;

namespace {

MetagameLootboxCache& BoxesOf(const OnboardingController& onboarding) {
    return *onboarding.Caches().lootboxes;
}
bool HasTutorialBox(const OnboardingController& onboarding) {
    return BoxesOf(onboarding).PlayerHasTutorialLootbox();
}
Engine::Button& BoxesButtonOf(const HangarView& view) {
    return *view.lootboxButton->Owner().GetInChildren<Engine::Button>(true);
}

}  // namespace

// The way to the boxes

Engine::Button& HighlightLootboxInstructionsStep::Target() const {
    return BoxesButtonOf(*screen->View());
}

void HighlightLootboxInstructionsStep::ExecuteStep() {
    if (!HasCompleted("FirstBattleStep") || !HasCompleted("ChangeNameStep")) return;
    // Without the box there is nothing to explain, but the step must still complete, because
    // HighlightLootboxStep waits for it and HighlightSquadronStep waits for that one in turn.
    HasTutorialBox(OnboardingController()) ? ShowSoon() : Completed();
}

void HighlightLootboxInstructionsStep::Show() {
    Focus();
    Instruct(DialogCharacterType::AdmiralX,
             {"tutorialHighlightLootboxInstructionsStepDialog1", "tutorialHighlightLootboxInstructionsStepDialog2"},
             HighlightOf(Target()));
}

Engine::Button& HighlightLootboxStep::Target() const {
    return BoxesButtonOf(*screen->View());
}

void HighlightLootboxStep::Listen() {
    ListenFor("HighlightLootboxInstructionsStep");
    listening += BoxesOf(OnboardingController()).OnLootboxClaimed.Subscribe([this] { Completed(); });
}

void HighlightLootboxStep::ExecuteStep() {
    if (!HasCompleted("HighlightLootboxInstructionsStep")) return;
    HasTutorialBox(OnboardingController()) ? ShowSoon() : Completed();
}

void HighlightLootboxStep::Show() {
    Focus();
    HighlightOf(Target()).SetActive(true);
}

void HighlightLootboxStep::Completed() {
    // Switches off the highlight and brings back the widgets that Focus hid. It does nothing if
    // the hangar's view is gone when the claim arrives.
    Skip();
    HangarStep::Completed();
}

// The box

Engine::Button* ClickTutorialLootboxStep::Target() const {
    if (!screen || !screen->View()) return nullptr;
    // Takes the first slot found, or none, so callers must check the result for null.
    auto slot = screen->View()->slots->Owner().GetInChildren<LootboxSlotView>();
    return slot ? slot->button.Get() : nullptr;
}

void ClickTutorialLootboxStep::Listen() {
    listening += BoxesOf(OnboardingController()).OnLootboxClaimed.Subscribe([this] { Completed(); });
}

void ClickTutorialLootboxStep::ExecuteStep() {
    if (!HasTutorialBox(OnboardingController())) return Completed();
    if (HasCompleted("FirstBattleStep")) ShowSoon();
}

void ClickTutorialLootboxStep::Show() {
    OnboardingController().StartRoutine(PointAtBox());
}

Engine::Routine ClickTutorialLootboxStep::PointAtBox() {
    // Remembers the page on which the routine began, because screen may point to another one, or
    // to none, after the waits.
    const Engine::Ref<LootboxInventoryViewController> page = screen;
    co_await Engine::Seconds{1};
    // The highlight would be drawn over a popup, such as that of the box.
    auto free = [page] { return !page || !page->IsPresentingViewController(); };
    // A closed page counts as free, too, or the routine would wait for it forever.
    co_await Engine::Until{free};
    // The player may have left the page, or opened it again.
    if (!page || page.Get() != screen.Get() || !page->View() || !HasTutorialBox(OnboardingController())) co_return;
    // Nothing is awaited from here on, so the checks above still hold.
    OnboardingBubble& bubble = *screen->View()->LootboxOnboardingBubble;
    bubble.Setup("tutorialClickLootboxStepTitle",
                 Dravo::LocalizationManager::GetLocalizedString("tutorialClickLootboxStepMessage"));
    bubble.SetActive(true);
    if (Engine::Button* target = Target()) HighlightOf(*target).SetActive(true);
}

// If the box is claimed while PointAtBox is still waiting, nothing is lit yet, and the routine
// ends by itself once it finds the tutorial box gone.
void ClickTutorialLootboxStep::Completed() {
    if (screen && screen->View()) screen->View()->LootboxOnboardingBubble->SetActive(false);
    if (Engine::Button* target = Target()) HighlightOf(*target).SetActive(false);
    ScreenStep::Completed();
}

void HighlightUnlockTutorialLootboxStep::Listen() {
    listening += BoxesOf(OnboardingController()).OnLootboxClaimed.Subscribe([this] { Completed(); });
}

void HighlightUnlockTutorialLootboxStep::ExecuteStep() {
    if (!HasTutorialBox(OnboardingController())) return Completed();
    if (HasCompleted("FirstBattleStep")) ShowSoon();
}

void HighlightUnlockTutorialLootboxStep::Show() {
    // While another box is being unlocked, this one can't be.
    if (Engine::Button* free = screen->FreeButton(); free && free->CanInteract()) HighlightOf(*free).SetActive(true);
}

void HighlightUnlockTutorialLootboxStep::Completed() {
    if (screen && screen->View()) {
        // Show doesn't record which button it lit, so both are switched off.
        for (auto& button : {screen->View()->openNowButton, screen->View()->actionButton}) {
            HighlightOf(*button).SetActive(false);
        }
    }
    ScreenStep::Completed();
}

void ExitLootboxStep::ExecuteStep() {
    // This comes before the check for the box, which is usually gone by now; otherwise the step
    // would complete without lighting the way back. If the box is gone but the unlock step isn't
    // completed, it completes silently. If the box is still there, it waits.
    if (HasCompleted("HighlightUnlockTutorialLootboxStep")) return ShowSoon();
    if (!HasTutorialBox(OnboardingController())) Completed();
}

void ExitLootboxStep::Show() {
    LightWayBack();
    // The step doesn't wait for the player to go back; lighting the way is all it does.
    Completed();
}

}  // namespace Stratolance
