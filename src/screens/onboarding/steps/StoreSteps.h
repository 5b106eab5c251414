#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

/// Whether a newcomer has his present in the store still before him: it comes between his first upgrade and his second
/// battle.
bool IsPresentWaiting(const OnboardingController& onboarding);

/// Points at the store until the player has taken what is free.
class HighlightStoreStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->storeButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightStoreStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;

    /// Who has seen it once may do something else when he comes back.
    bool shown = false;
};

/// Points at the free item, with nothing for money beside it.
class ClickFreeItemStep final : public ScreenStep<StoreViewController> {
public:
    ClickFreeItemStep() : ScreenStep(true) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    Engine::Routine PointAtFreeItem();
    void SetPointing(bool pointing);
};

}  // namespace Stratolance
