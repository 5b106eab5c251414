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

/// Highlights the upgrades tab, unless it is open already, until the player has claimed their first upgrade.
class HighlightUpgradeStep final : public ScreenStep<WorkshopViewController> {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Highlights all parts of the aircraft, one after the other, while an overlay blocks the tab.
class ScrollUpgradesStep final : public ScreenStep<UpgradeStoreViewController> {
public:
    ScrollUpgradesStep() : ScreenStep(StepStart::BeforePresent) {}
    void UnregisterViewCallbacks(ViewController& viewController) override;

private:
    void ExecuteStep() override { HasBattled() ? Completed() : ShowSoon(); }
    void Show() override;
    Engine::Routine ScrollUpgrades();

    Engine::RoutineHandle scrolling;
};

/// Explains in one sentence what upgrades are good for.
class IntroduceUpgradesStep final : public ScreenStep<UpgradeStoreViewController> {
public:
    /// Runs before the other steps of its screen.
    IntroduceUpgradesStep() : ScreenStep(StepStart::BeforePresent) {}

private:
    void ExecuteStep() override {
        HasBattled() || HasCompleted("HighlightClaimUpgradeStep") ? Completed() : ShowSoon();
    }
    void Show() override;
};

/// Base of the steps that highlight the button of an aircraft part.
class UpgradePartStep : public ScreenStep<UpgradeStoreViewController> {
protected:
    /// Returns the button of the first part with an upgrade that the player can claim or pay for, or else the first
    /// usable button. Null if there is none.
    Engine::Button* Target() const;
    void ClearHighlights();
    /// Completes the step when the event reports an aircraft upgrade.
    void ListenForUpgrade(Engine::Event<const std::string&>& event);
};

/// Explains how to upgrade a part.
class HighlightPurchaseUpgradeInstructionsStep final : public UpgradePartStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Highlights the button of a part until the player has bought an upgrade.
class HighlightPurchaseUpgradeStep final : public UpgradePartStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

/// Highlights a part's button when its upgrade is ready, until the player claims it.
class HighlightClaimUpgradeStep final : public UpgradePartStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

}  // namespace Stratolance
