#pragma once

#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/onboarding/steps/HangarSteps.h"

namespace Stratolance {

/// Says where the player's first box waits. Who has none is spared all steps about it.
class HighlightLootboxInstructionsStep final : public HangarStep {
    Engine::Button& Target() const override;
    /// The second message is about the button in the lower corner.
    Engine::Entity* DialogPlace(size_t message) const override {
        return message == 0 ? HangarStep::DialogPlace(0) : screen->View()->DialogTransformTopRight.Get();
    }
    void SetViews(bool visible) override { screen->View()->SetViewsForOpenChestMenuStep(visible); }
    void ExecuteStep() override;
    void Show() override;
};

/// Points there until a box was opened.
class HighlightLootboxStep final : public HangarStep {
    Engine::Button& Target() const override;
    void SetViews(bool visible) override { screen->View()->SetViewsForOpenChestMenuStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Points at the box itself.
class ClickTutorialLootboxStep final : public ScreenStep<LootboxInventoryViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    Engine::Button* Target() const;
};

/// Points at the button that opens it.
class HighlightUnlockTutorialLootboxStep final : public ScreenStep<LootboxPopupViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Points at the way back when the box is open.
class ExitLootboxStep final : public ScreenStep<LootboxInventoryViewController> {
    void Listen() override { ListenFor("HighlightUnlockTutorialLootboxStep"); }
    void ExecuteStep() override;
    void Show() override;
};

}  // namespace Stratolance
