#include "screens/onboarding/steps/HangarSteps.h"

#include "libs/modules/GDPRHelper.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"

namespace Stratolance {

static const RegisterSteps<IntroductionStep, HighlightBattleInstructionsStep, HighlightBattleStep,
                           HighlightWorkshopInstructionsStep, HighlightWorkshopStep,
                           HighlightSecondBattleInstructionsStep, HighlightSecondBattleStep,
                           MetagameOnboardingCompletedStep>
    registered;

// HangarStep

void HangarStep::Skip() {
    if (!screen || !screen->View()) return;
    HighlightOf(Target()).SetActive(false);
    SetViews(true);
}

// IntroductionStep

void IntroductionStep::ExecuteStep() {
    Focus();
    ShowSoon();
}

void IntroductionStep::Show() {
    // The player's consent comes first.
    if (Dravo::GDPRHelper::ShouldAskForConsent()) return ShowSoon();
    Say({DialogCharacterType::ViperUnknown}, {"tutorialIntroductionStepDialog1"});
}

// The way into the first battle

void HighlightBattleInstructionsStep::ExecuteStep() {
    if (!HasCompleted("IntroductionStep")) return;
    Focus();
    ShowSoon();
}

void HighlightBattleInstructionsStep::Show() {
    Instruct(DialogCharacterType::ViperKnownWithoutHelmet, {"tutorialHighlightBattleInstructionsStepDialog1"},
             HighlightOf(Target()));
}

void HighlightBattleStep::Listen() {
    ListenFor("HighlightBattleInstructionsStep");
    // In the lobby, where the hangar is gone.
    ListenForEnd("FirstBattleStep");
}

void HighlightBattleStep::ExecuteStep() {
    if (!HasCompleted("HighlightBattleInstructionsStep")) return;
    Focus();
    ShowSoon();
}

void HighlightBattleStep::Show() {
    HighlightOf(Target()).SetActive(true);
}

// The way into the workshop

static constexpr const char* UpgradeClaimed = "HighlightClaimUpgradeStep";

void HighlightWorkshopInstructionsStep::ExecuteStep() {
    if (HasCompleted(UpgradeClaimed)) return Completed();
    if (HasCompleted("HighlightUnlockTutorialLootboxStep")) ShowSoon();
}

void HighlightWorkshopInstructionsStep::Show() {
    Focus();
    Instruct(DialogCharacterType::AdmiralX, {"tutorialHighlightWorkshopInstructionsStepDialog1"}, HighlightOf(Target()));
}

void HighlightWorkshopStep::Listen() {
    ListenFor("HighlightWorkshopInstructionsStep");
    listening += OnboardingController().Caches().pendingDeliveries->OnDeliveryClaimed.Subscribe(
        [this](const std::string& itemType) {
            if (itemType == "AircraftUpgrade") Completed();
        });
}

void HighlightWorkshopStep::ExecuteStep() {
    if (HasCompleted(UpgradeClaimed)) return Completed();
    if (HasCompleted("HighlightWorkshopInstructionsStep")) ShowSoon();
}

void HighlightWorkshopStep::Show() {
    Focus();
    HighlightOf(Target()).SetActive(true);
}

void HighlightWorkshopStep::Completed() {
    Skip();
    HangarStep::Completed();
}

// The second battle

void HighlightSecondBattleInstructionsStep::ExecuteStep() {
    if (!HasCompleted(UpgradeClaimed)) return;
    if (HasBattled()) return Completed();
    Focus();
    ShowSoon();
}

void HighlightSecondBattleInstructionsStep::Show() {
    Instruct(DialogCharacterType::AdmiralX, {"tutorialHighlightSecondBattleInstructionsStepDialog1"},
             HighlightOf(Target()));
}

void HighlightSecondBattleStep::Listen() {
    ListenFor("HighlightSecondBattleInstructionsStep");
    ListenForEnd("SecondBattleStep");
}

void HighlightSecondBattleStep::ExecuteStep() {
    if (!HasCompleted("HighlightSecondBattleInstructionsStep")) return;
    if (HasBattled()) return Completed();
    Focus();
    ShowSoon();
}

void HighlightSecondBattleStep::Show() {
    HighlightOf(Target()).SetActive(true);
}

// MetagameOnboardingCompletedStep

void MetagameOnboardingCompletedStep::ExecuteStep() {
    if (HasBattled()) return Completed();
    if (HasCompleted("HighlightQuestsStep")) ShowSoon();
}

void MetagameOnboardingCompletedStep::Show() {
    Say({DialogCharacterType::AdmiralX},
        {"tutorialOnboardingCompletedStepDialog1", "tutorialOnboardingCompletedStepDialog2"});
}

}  // namespace Stratolance
