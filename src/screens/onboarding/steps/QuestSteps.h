#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/quests/QuestsViewController.h"

namespace Stratolance {

/// A step that highlights the button of the quests in the hangar. It continues whenever the quests change.
class QuestsButtonStep : public ScreenStep<HangarViewController> {
protected:
    void Listen() override;
    void Completed() override;
};

/// Shows the player where the quests are, after the second battle. Players without the tutorial quest skip all steps
/// about it.
class HighlightQuestsInstructionsStep final : public QuestsButtonStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    Engine::Entity* DialogPlace(size_t) const override { return screen->View()->DialogTransformCenter.Get(); }

    /// True if the step has begun on this visit to the hangar.
    bool shown = false;
};

/// Highlights the quests until the player has claimed a reward.
class HighlightQuestsStep final : public QuestsButtonStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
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
