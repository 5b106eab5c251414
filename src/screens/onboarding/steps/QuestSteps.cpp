#include "screens/onboarding/steps/QuestSteps.h"

namespace Stratolance {

static const RegisterSteps<HighlightQuestsInstructionsStep, HighlightQuestsStep, ClaimQuestStep> registered;

static MetagameQuestsCache& QuestsOf(const OnboardingController& onboarding) {
    return *onboarding.Caches().quests;
}

// HighlightQuestsInstructionsStep

void HighlightQuestsInstructionsStep::ExecuteStep() {
    if (!HasCompleted("HighlightSecondBattleStep")) return;
    QuestsOf(OnboardingController()).PlayerHasTutorialQuest() ? ShowSoon() : Completed();
}

void HighlightQuestsInstructionsStep::Show() {
    Instruct(DialogCharacterType::AdmiralX, {"tutorialHighlightQuestsInstructionsStepDialog1"},
             HighlightOf(*screen->View()->questsWidgetView));
}

void HighlightQuestsInstructionsStep::Completed() {
    if (screen && screen->View()) HighlightOf(*screen->View()->questsWidgetView).SetActive(false);
    ScreenStep::Completed();
}

// HighlightQuestsStep

void HighlightQuestsStep::Listen() {
    ListenFor("HighlightQuestsInstructionsStep");
    // On the screen of the quests, where the hangar is gone.
    listening += QuestsOf(OnboardingController()).OnQuestClaimed.Subscribe([this] { Completed(); });
}

void HighlightQuestsStep::ExecuteStep() {
    if (!HasCompleted("HighlightQuestsInstructionsStep")) return;
    QuestsOf(OnboardingController()).PlayerHasTutorialQuest() ? ShowSoon() : Completed();
}

void HighlightQuestsStep::Show() {
    HighlightOf(*screen->View()->questsWidgetView).SetActive(true);
}

void HighlightQuestsStep::Completed() {
    if (screen && screen->View()) HighlightOf(*screen->View()->questsWidgetView).SetActive(false);
    ScreenStep::Completed();
}

// ClaimQuestStep

void ClaimQuestStep::Listen() {
    listening += QuestsOf(OnboardingController()).OnQuestClaimed.Subscribe([this] { Completed(); });
}

void ClaimQuestStep::ExecuteStep() {
    tutorialQuestItem = nullptr;
    for (auto& item : screen->View()->QuestItems()) {
        if (!tutorialQuestItem && item->TemplateId() == MetagameQuestsCache::TutorialQuestTemplateId) {
            tutorialQuestItem = item;
        }
    }
    if (!tutorialQuestItem) return Completed();
    if (HasCompleted("HighlightSecondBattleStep")) ShowSoon();
}

void ClaimQuestStep::Show() {
    if (tutorialQuestItem) HighlightOf(*tutorialQuestItem->questClaimButton).SetActive(true);
}

void ClaimQuestStep::Completed() {
    if (tutorialQuestItem) HighlightOf(*tutorialQuestItem->questClaimButton).SetActive(false);
    ScreenStep::Completed();
}

}  // namespace Stratolance
