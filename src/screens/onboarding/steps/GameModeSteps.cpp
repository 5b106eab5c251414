/*
 * Guides new players through the choice of a game mode. The two practice steps prepare the screen
 * for one mode, select it and highlight the confirm button; the two payload steps serve players
 * whose first practice mode was skirmish. The configured first mode therefore decides which steps
 * have something to show. A step whose purpose is already met completes itself in ExecuteStep
 * without showing anything.
 */
#include "screens/onboarding/steps/GameModeSteps.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/OnboardingConfigData.h"
#include "data/match/GamemodesData.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"

namespace Stratolance {

const RegisterSteps<FirstBattleGameModeSelectionStep, SecondBattleGameModeSelectionStep,
                    UnlockedPayloadInstructionsStep, UnlockedPayloadHighlightStep>
    registered;

static const std::string& FirstMode(const OnboardingController& onboarding) {
    return onboarding.ConfigCollection().OnboardingConfigData().FirstPracticeMatchMode();
}

// ChoosePracticeStep

bool ChoosePracticeStep::PracticeWithPayload() const {
    return FirstMode(OnboardingController()) == "payload";
}

// SetupView runs at once, before the screen is filled. Selecting the mode and highlighting the
// button are left to Show, which waits until no popup is open.
void ChoosePracticeStep::Offer() {
    SetupView();
    ShowSoon();
}

void ChoosePracticeStep::Show() {
    Select();
    HighlightOf(*screen->View()->confirmButton).SetActive(true);
}

void FirstBattleGameModeSelectionStep::ExecuteStep() {
    if (HasCompleted("FirstBattleStep")) return Completed();
    if (!HasBattled()) Offer();
}

// With payload configured, the player defends in the first practice match and attacks in the
// second. With another mode, both are skirmishes.
void FirstBattleGameModeSelectionStep::Select() {
    PracticeWithPayload() ? screen->OnOnboardingDefendModeSelected() : screen->OnOnboardingSkirmishModeSelected();
}

void SecondBattleGameModeSelectionStep::ExecuteStep() {
    if (HasBattled() || HasCompleted("SecondBattleStep")) return Completed();
    // Players who can't upgrade their aircraft yet have to earn something first. They may choose any mode.
    if (!HasCompleted("FirstBattleStep") || !HasCompleted("HighlightClaimUpgradeStep")) return;
    Offer();
}

void SecondBattleGameModeSelectionStep::Select() {
    PracticeWithPayload() ? screen->OnOnboardingAttackModeSelected() : screen->OnOnboardingSkirmishModeSelected();
}

// UnlockedPayloadStep

void UnlockedPayloadStep::ExecuteStep() {
    // If the first mode is payload, for example, there is nothing left to introduce and the step
    // completes unseen.
    if (FirstMode(OnboardingController()) != "skirmish") return Completed();
    // Don't show this while the onboarding offers a practice mode.
    if (!HasBattled() && !HasCompleted("SecondBattleStep")) return;
    const Gamemode* payload = OnboardingController().ConfigCollection().GamemodesData().TryGetGamemode("payload");
    if (!payload || !payload->enabled) return;
    if (OnboardingController().Caches().player->HasEnoughRank(payload->minimumPlayerRank)) ShowSoon();
}

void UnlockedPayloadInstructionsStep::Show() {
    Instruct(DialogCharacterType::ViperKnownWithoutHelmet,
             {{.dialogStrings = {"tutorialUnlockedPayloadInstructionsStepDialog1"},
               .dialogTransform = screen->View()->DialogTransformRight}},
             [this] { Completed(); });
}

void UnlockedPayloadHighlightStep::Listen() {
    // Confirming another mode leaves the step uncompleted.
    listening += screen->OnConfirm.Subscribe([this] {
        if (OnboardingController().Caches().matchParams->GameMode().key == "payload") Completed();
    });
}

void UnlockedPayloadHighlightStep::Show() {
    HighlightOf(*screen->View()->payloadModeCard->button).SetActive(true);
}

}  // namespace Stratolance
