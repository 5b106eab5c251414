#pragma once

#include "metagame/matchmaking/GameMode.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Which practice newcomers fly first, and which one with their improved aircraft.
GameMode FirstPracticeMode(const OnboardingController& onboarding);
GameMode SecondPracticeMode(const OnboardingController& onboarding);

/// Base of the steps that lead into practice against bots: first the mode is to be chosen, then the match started.
class PracticeBattleStep : public ScreenStep<LobbyViewController> {
protected:
    PracticeBattleStep() : ScreenStep(true) {}
    virtual GameMode DesiredGameMode() const = 0;
    virtual bool IsTurn() const { return true; }
    /// Nothing else is to be learned before.
    virtual bool IsReady() const { return true; }

    void Listen() override;
    void ExecuteStep() override;
    void Show() override { UpdateHighlights(); }

private:
    bool IsDesiredGameModeSelected() const;
    void UpdateHighlights();
};

class FirstBattleStep final : public PracticeBattleStep {
    GameMode DesiredGameMode() const override { return FirstPracticeMode(OnboardingController()); }
    void ExecuteStep() override;
};

/// With an improved aircraft, and with what it carries.
class SecondBattleStep final : public PracticeBattleStep {
    GameMode DesiredGameMode() const override { return SecondPracticeMode(OnboardingController()); }
    bool IsTurn() const override { return HasCompleted("HighlightClaimUpgradeStep"); }
    bool IsReady() const override { return HasCompleted("EquipConsumablesBattleViewStep"); }
    void Listen() override;
};

/// Before that the admiral explains missiles, enhancements and countermeasures, which were hidden until then.
class EquipConsumablesBattleViewStep final : public ScreenStep<LobbyViewController> {
public:
    EquipConsumablesBattleViewStep() : ScreenStep(true) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    bool CanExecute() const;
    /// By the number of what is said; the first and the last line are about none.
    void HighlightLoadout(int message);

    /// On this visit of the lobby.
    bool dialogPresented = false;
};

}  // namespace Stratolance
