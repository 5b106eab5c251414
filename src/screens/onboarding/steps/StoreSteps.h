#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

// No view lists these two steps, so players don't see them. They are only recorded when the onboarding is skipped.

/// Highlights the store button until the player has taken the free item.
class HighlightStoreStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->storeButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightStoreStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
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
