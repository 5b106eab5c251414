#pragma once

#include "screens/customization/CustomizationViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// The admiral explains decals at the first visit, and points at the paint jobs.
class IntroduceDecalsStep final : public ScreenStep<CustomizationViewController> {
    void ExecuteStep() override { ShowSoon(); }
    void Show() override;
};

/// Then those, once the player comes to them.
class IntroducePaintJobsStep final : public ScreenStep<CustomizationViewController> {
    void Listen() override;
    void ExecuteStep() override {}
    void Show() override;
};

}  // namespace Stratolance
