#pragma once

#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that offer and select a single game mode, so that the player only has to confirm it.
class ChoosePracticeStep : public ScreenStep<GameModeSelectionViewController> {
protected:
    ChoosePracticeStep() : ScreenStep(StepStart::BeforePresent) {}
    bool PracticeWithPayload() const;
    virtual void SetupView() = 0;
    virtual void Select() = 0;
    void Offer();

private:
    void Show() override;
};

class FirstBattleGameModeSelectionStep final : public ChoosePracticeStep {
    // FirstBattleStep is completed in the lobby, when this screen is closed.
    void Listen() override { ListenForEnd("FirstBattleStep"); }
    void ExecuteStep() override;
    void SetupView() override { screen->View()->SetupViewForFirstBattleStep(PracticeWithPayload()); }
    void Select() override;
};

class SecondBattleGameModeSelectionStep final : public ChoosePracticeStep {
    void ExecuteStep() override;
    void SetupView() override { screen->View()->SetupViewForSecondBattleStep(PracticeWithPayload()); }
    void Select() override;
};

/// Introduces the payload mode to players who began with skirmish, once their rank is high enough for it.
class UnlockedPayloadStep : public ScreenStep<GameModeSelectionViewController> {
protected:
    UnlockedPayloadStep() : ScreenStep(StepStart::BeforePresent) {}
    void ExecuteStep() override;
};

class UnlockedPayloadInstructionsStep final : public UnlockedPayloadStep {
    void Show() override;
};

/// Highlights the payload mode until the player has chosen it.
class UnlockedPayloadHighlightStep final : public UnlockedPayloadStep {
    void Listen() override;
    void Show() override;
};

}  // namespace Stratolance
