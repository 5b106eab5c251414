#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/quests/QuestsViewController.h"

namespace Stratolance {

/// Says where the quests wait, after the second battle. Who hasn't the quest about practice is spared all steps about
/// it.
class HighlightQuestsInstructionsStep final : public ScreenStep<HangarViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    Engine::Entity* DialogPlace(size_t) const override { return screen->View()->DialogTransformCenter.Get(); }

    /// On this visit of the hangar.
    bool shown = false;
};

/// Points there until a reward was taken.
class HighlightQuestsStep final : public ScreenStep<HangarViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Points at the reward.
class ClaimQuestStep final : public ScreenStep<QuestsViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;

    Engine::Ref<QuestItem> tutorialQuestItem;
};

}  // namespace Stratolance
