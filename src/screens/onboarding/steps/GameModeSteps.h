#pragma once

#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that leave one mode to choose, and choose it: the player only has to confirm.
class ChoosePracticeStep : public ScreenStep<GameModeSelectionViewController> {
protected:
    ChoosePracticeStep() : ScreenStep(true) {}
    bool PracticeWithPayload() const;
    virtual void SetupView() = 0;
    virtual void Select() = 0;
    void Offer();

private:
    void Show() override;
};

class FirstBattleGameModeSelectionStep final : public ChoosePracticeStep {
    // The lobby raises it, when this screen is gone.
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

/// Tells those who began with skirmish of the payload mode, once their rank is high enough.
class UnlockedPayloadStep : public ScreenStep<GameModeSelectionViewController> {
protected:
    UnlockedPayloadStep() : ScreenStep(true) {}
    void ExecuteStep() override;
};

class UnlockedPayloadInstructionsStep final : public UnlockedPayloadStep {
    void Show() override;
};

/// Points at it until the player has chosen it.
class UnlockedPayloadHighlightStep final : public UnlockedPayloadStep {
    void Listen() override;
    void Show() override;
};

}  // namespace Stratolance
