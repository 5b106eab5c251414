#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

/// True if a new player still has to fetch their free item from the store. That comes between their first upgrade and
/// their second battle.
bool IsPresentWaiting(const OnboardingController& onboarding);

/// Highlights the store button until the player has taken the free item.
class HighlightStoreStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->storeButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightStoreStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;

    /// True once the step has been shown. From then on the other widgets stay visible, so that the player can do
    /// something else.
    bool shown = false;
};

/// Highlights the free item. Offers for money are hidden until the player has taken it.
class ClickFreeItemStep final : public ScreenStep<StoreViewController> {
public:
    ClickFreeItemStep() : ScreenStep(StepStart::BeforePresent) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    Engine::Routine PointAtFreeItem();
    void SetPointing(bool pointing);
};

}  // namespace Stratolance
