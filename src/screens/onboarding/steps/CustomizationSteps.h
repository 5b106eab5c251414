#pragma once

#include "screens/customization/CustomizationViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// The admiral explains decals when the player first opens the screen, and highlights the tab with the paint jobs.
class IntroduceDecalsStep final : public ScreenStep<CustomizationViewController> {
    void ExecuteStep() override { ShowSoon(); }
    void Show() override;
};

/// The admiral explains paint jobs once the player opens their tab.
class IntroducePaintJobsStep final : public ScreenStep<CustomizationViewController> {
    void Listen() override;
    void ExecuteStep() override {}
    void Show() override;
};

}  // namespace Stratolance
