#pragma once

#include "screens/onboarding/steps/HangarSteps.h"
#include "screens/store/StoreViewController.h"

// The way to the store's free item. No screen offers these steps yet.
namespace Stratolance {

class HighlightStoreStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->storeButton; }
    void SetViews(bool visible) override { screen->View()->SetViewsForOnboardingHighlightStoreStep(visible); }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

class ClickFreeItemStep final : public ScreenStep<StoreViewController> {
public:
    ClickFreeItemStep() : ScreenStep(true) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override { screen->SnapTo(StoreCellType::FreeItems); }
};

}  // namespace Stratolance
