#pragma once

#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/onboarding/steps/HangarSteps.h"

namespace Stratolance {

/// Shows the player where their first lootbox is. Players without a lootbox skip this and all later lootbox steps.
class HighlightLootboxInstructionsStep final : public HangarStep {
    Engine::Button& Target() const override;
    /// The second message is about the button in the lower corner, so its box is at the top.
    Engine::Entity* DialogPlace(size_t message) const override {
        return message == 0 ? HangarStep::DialogPlace(0) : screen->View()->DialogTransformTopRight.Get();
    }
    void SetViews(bool visible) override { screen->View()->SetViewsForOpenChestMenuStep(visible); }
    void Listen() override { ListenFor("ChangeNameStep"); }
    void ExecuteStep() override;
    void Show() override;
};

/// Highlights the lootbox button until the player has opened a lootbox.
class HighlightLootboxStep final : public HangarStep {
    Engine::Button& Target() const override;
    void SetViews(bool visible) override { screen->View()->SetViewsForOpenChestMenuStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Highlights the lootbox itself, one second after its page has opened.
class ClickTutorialLootboxStep final : public ScreenStep<LootboxInventoryViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    Engine::Routine PointAtBox();
    void Completed() override;
    Engine::Button* Target() const;
};

/// Highlights the button that unlocks or opens the lootbox for free.
class HighlightUnlockTutorialLootboxStep final : public ScreenStep<LootboxPopupViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Highlights the back button after the lootbox was opened.
class ExitLootboxStep final : public ScreenStep<LootboxInventoryViewController> {
    void Listen() override { ListenFor("HighlightUnlockTutorialLootboxStep"); }
    void ExecuteStep() override;
    void Show() override;
};

}  // namespace Stratolance
