#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/quests/QuestsViewController.h"

namespace Stratolance {

/// Shows the player where the quests are, after the second battle. Players without the tutorial quest skip all steps
/// about it.
class HighlightQuestsInstructionsStep final : public ScreenStep<HangarViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    Engine::Entity* DialogPlace(size_t) const override { return screen->View()->DialogTransformCenter.Get(); }

    /// True if the step has begun on this visit to the hangar.
    bool shown = false;
};

/// Highlights the quests until the player has claimed a reward.
class HighlightQuestsStep final : public ScreenStep<HangarViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Highlights the button that claims the reward.
class ClaimQuestStep final : public ScreenStep<QuestsViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;

    Engine::Ref<QuestItem> tutorialQuestItem;
};

}  // namespace Stratolance
