#pragma once

#include "metagame/matchmaking/GameMode.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// Base of the steps that lead into practice against bots. The match is chosen already: the player only has to start it.
class PracticeBattleStep : public ScreenStep<LobbyViewController> {
protected:
    /// On which side the player flies where there are two.
    explicit PracticeBattleStep(Team payloadSide) : ScreenStep(true), payloadSide(payloadSide) {}
    virtual bool IsTurn() const { return true; }

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    GameMode DesiredGameMode() const;
    bool IsDesiredGameModeSelected() const;
    void UpdateHighlights();

    Team payloadSide;
};

class FirstBattleStep final : public PracticeBattleStep {
public:
    FirstBattleStep() : PracticeBattleStep(Team::Defender) {}
};

/// With an improved aircraft.
class SecondBattleStep final : public PracticeBattleStep {
public:
    SecondBattleStep() : PracticeBattleStep(Team::Attacker) {}

private:
    bool IsTurn() const override { return HasCompleted("HighlightClaimUpgradeStep"); }
};

}  // namespace Stratolance
