#pragma once

#include "screens/hangar/HangarViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that take everything else away, so that newcomers see the one button that matters.
class HangarStep : public ScreenStep<HangarViewController> {
protected:
    using ScreenStep::ScreenStep;
    virtual Engine::Button& Target() const { return *screen->View()->battleButton; }
    void Focus(bool only);
    void Skip() override;
    /// Whether another step's end, or its own screen, makes it this one's turn.
    void ListenFor(std::string prerequisite);
    void ListenForEnd(std::string lastStep);
};

/// The first words in the hangar.
class IntroductionStep final : public HangarStep {
public:
    IntroductionStep() : HangarStep(true) {}

private:
    void ExecuteStep() override;
    void Show() override;
};

/// Says where battles begin.
class HighlightBattleInstructionsStep final : public HangarStep {
    void Listen() override { ListenFor("IntroductionStep"); }
    void ExecuteStep() override;
    void Show() override;
};

/// Points there until the player has begun his first one.
class HighlightBattleStep final : public HangarStep {
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
};

/// Says where aircraft are improved, once the first box was opened.
class HighlightWorkshopInstructionsStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->workshopButton; }
    void ExecuteStep() override;
    void Show() override;
};

/// Points there until the first improvement has arrived.
class HighlightWorkshopStep final : public HangarStep {
    Engine::Button& Target() const override { return *screen->View()->workshopButton; }
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
};

}  // namespace Stratolance
