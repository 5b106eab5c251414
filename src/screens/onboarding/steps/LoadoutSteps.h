#pragma once

#include "screens/inventory/LoadoutViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Highlights what the player should press next, until they have equipped an item of each kind.
/// No view lists this step, so players don't see it. It is only recorded when the onboarding is skipped.
class EquipConsumablesInventoryStep final : public ScreenStep<LoadoutViewController> {
public:
    EquipConsumablesInventoryStep() : ScreenStep(StepStart::BeforePresent) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override { UpdateStepState(); }
    void UpdateStepState();
    void UpdateSlotHighlights(const ConsumableLoadouts& unequipped);
    void UpdateHint();
    void Completed() override;

    Engine::Ref<OnboardingBubble> hint;
    std::vector<Engine::Ref<ButtonHighlight>> highlights;
};

}  // namespace Stratolance
