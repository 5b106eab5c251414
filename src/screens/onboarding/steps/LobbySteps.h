#pragma once

#include "metagame/matchmaking/GameMode.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Return the modes of a new player's first two practice matches. The second one is played with an upgraded aircraft.
GameMode FirstPracticeMode(const OnboardingController& onboarding);
GameMode SecondPracticeMode(const OnboardingController& onboarding);

/// Base of the steps that lead into a practice match against bots: the player chooses the mode, then starts the match.
class PracticeBattleStep : public ScreenStep<LobbyViewController> {
protected:
    PracticeBattleStep() : ScreenStep(StepStart::BeforePresent) {}
    virtual GameMode DesiredGameMode() const = 0;
    virtual bool IsTurn() const { return true; }
    /// False while the player still has to learn something else first.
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

/// The second practice match, with an upgraded aircraft and its equipment.
class SecondBattleStep final : public PracticeBattleStep {
    GameMode DesiredGameMode() const override { return SecondPracticeMode(OnboardingController()); }
    /// The player can upgrade their aircraft before the first practice match, too.
    bool IsTurn() const override {
        return HasCompleted("FirstBattleStep") && HasCompleted("HighlightClaimUpgradeStep");
    }
    bool IsReady() const override { return HasCompleted("EquipConsumablesBattleViewStep"); }
    void Listen() override;
};

/// Before the second practice match, the admiral explains missiles, enhancements and countermeasures, which are hidden
/// until then.
class EquipConsumablesBattleViewStep final : public ScreenStep<LobbyViewController> {
public:
    EquipConsumablesBattleViewStep() : ScreenStep(StepStart::BeforePresent) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    void Completed() override;
    bool CanExecute() const;
    /// Highlights the loadout that this line of the dialog explains. The first and the last line don't explain a
    /// loadout.
    void HighlightLoadout(int message);

    /// True if the dialog was shown on this visit to the lobby.
    bool dialogPresented = false;
};

}  // namespace Stratolance
