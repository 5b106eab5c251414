/*
 * Leads the player from the quests button in the hangar to the claim button of the tutorial quest.
 * The hangar steps run ExecuteStep again whenever the quests cache changes, because the quests may
 * arrive after the hangar has opened; it then waits, completes the step or calls ShowSoon. A
 * claimed reward completes both HighlightQuestsStep and ClaimQuestStep through the same cache
 * event. Steps refer to one another by strings, so the compiler won't notice a renamed step.
 */
#include "screens/onboarding/steps/QuestSteps.h"

namespace Stratolance {

const RegisterSteps<HighlightQuestsInstructionsStep, HighlightQuestsStep, ClaimQuestStep> registered;

static MetagameQuestsCache& QuestsOf(const OnboardingController& onboarding) {
    return *onboarding.Caches().quests;
}

/// Returns true if the quests have arrived. After the game starts, that is a little later than the hangar opens.
static bool HaveArrived(const MetagameQuestsCache& quests) {
    // A default DateTime means that no quests are loaded yet. Without this check, a cache that is
    // still empty would look like a player without the tutorial quest, and the steps would
    // complete too early.
    return quests.RefreshesAt() != Engine::DateTime();
}

/// Returns the button that folds the list of quests in and out.
static Engine::Button& QuestsButtonOf(const HangarView& view) {
    return *view.questsWidgetView->Owner().GetInChildren<Engine::Button>(true);
}

// QuestsButtonStep

void QuestsButtonStep::Listen() {
    listening += QuestsOf(OnboardingController())
                     .AddCacheObserverCallback(
                         [this](const auto&) {
                             if (screen) ExecuteStep();
                         },
                         true);
}

void QuestsButtonStep::Completed() {
    // HighlightQuestsStep gets here from the claim event while the hangar is closed, so there may
    // be no view with a highlight to remove.
    if (screen && screen->View()) HighlightOf(QuestsButtonOf(*screen->View())).SetActive(false);
    ScreenStep::Completed();
}

// HighlightQuestsInstructionsStep

void HighlightQuestsInstructionsStep::Listen() {
    shown = false;
    QuestsButtonStep::Listen();
}

void HighlightQuestsInstructionsStep::ExecuteStep() {
    const MetagameQuestsCache& quests = QuestsOf(OnboardingController());
    // Later changes of the cache lead here again, and "shown" keeps them from starting the dialog
    // twice on one visit.
    if (shown || !HasCompleted("HighlightSecondBattleStep") || !HaveArrived(quests)) return;
    if (!quests.PlayerHasTutorialQuest()) return Completed();
    shown = true;
    ShowSoon();
}

void HighlightQuestsInstructionsStep::Show() {
    Instruct(DialogCharacterType::AdmiralX, {"tutorialHighlightQuestsInstructionsStepDialog1"},
             HighlightOf(QuestsButtonOf(*screen->View())));
}

// HighlightQuestsStep

void HighlightQuestsStep::Listen() {
    ListenFor("HighlightQuestsInstructionsStep");
    QuestsButtonStep::Listen();
    // The reward is claimed on the quests' screen, when the hangar is closed.
    listening += QuestsOf(OnboardingController()).OnQuestClaimed.Subscribe([this] { Completed(); });
}

void HighlightQuestsStep::ExecuteStep() {
    const MetagameQuestsCache& quests = QuestsOf(OnboardingController());
    if (!HasCompleted("HighlightQuestsInstructionsStep") || !HaveArrived(quests)) return;
    quests.PlayerHasTutorialQuest() ? ShowSoon() : Completed();
}

void HighlightQuestsStep::Show() {
    HighlightOf(QuestsButtonOf(*screen->View())).SetActive(true);
}

// ClaimQuestStep

void ClaimQuestStep::Listen() {
    listening += QuestsOf(OnboardingController()).OnQuestClaimed.Subscribe([this] {
        LightWayBack();
        Completed();
    });
}

// Takes the first item with the tutorial quest's template and ignores later ones. Without such an
// item the step completes at once; with one, it still waits for the second battle step.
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
