#pragma once

#include "screens/onboarding/ScreenStep.h"
#include "screens/workshop/UpgradeStoreViewController.h"
#include "screens/workshop/WorkshopViewController.h"

namespace Stratolance {

/// The admiral explains the workshop at the first visit.
class IntroduceWorkshopStep final : public ScreenStep<WorkshopViewController> {
    void ExecuteStep() override;
    void Show() override;
};

/// Points at the tab with the improvements until the first one has arrived.
class HighlightUpgradeStep final : public ScreenStep<WorkshopViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Leads the eye over all parts once, from the last to the first, while the store waits.
class ScrollUpgradesStep final : public ScreenStep<UpgradeStoreViewController> {
public:
    ScrollUpgradesStep() : ScreenStep(true) {}
    void UnregisterViewCallbacks(ViewController& viewController) override;

private:
    void ExecuteStep() override { HasBattled() ? Completed() : ShowSoon(); }
    void Show() override;
    Engine::Routine ScrollUpgrades();

    Engine::RoutineHandle scrolling;
};

/// Says in one sentence what parts are good for.
class IntroduceUpgradesStep final : public ScreenStep<UpgradeStoreViewController> {
public:
    /// Before the others of its screen begin.
    IntroduceUpgradesStep() : ScreenStep(true) {}

private:
    void ExecuteStep() override {
        HasBattled() || HasCompleted("HighlightClaimUpgradeStep") ? Completed() : ShowSoon();
    }
    void Show() override;
};

/// Base of the steps that point at the button of a part.
class UpgradePartStep : public ScreenStep<UpgradeStoreViewController> {
protected:
    /// Of the part that has arrived, else the first that the player can pay, else the first at all; null when there is
    /// none.
    Engine::Button* Target() const;
    void Unlight();
    /// Buying or receiving an improvement.
    void ListenForUpgrade(Engine::Event<const std::string&>& event);
};

/// Says how a part is improved.
class HighlightPurchaseUpgradeInstructionsStep final : public UpgradePartStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Points at the button until something was bought.
class HighlightPurchaseUpgradeStep final : public UpgradePartStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Points at it again when the improvement has arrived, until the player takes it.
class HighlightClaimUpgradeStep final : public UpgradePartStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

}  // namespace Stratolance
