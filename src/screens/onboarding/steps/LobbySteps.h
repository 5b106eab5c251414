#pragma once

#include "metagame/matchmaking/GameMode.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/onboarding/ScreenStep.h"

namespace Stratolance {

/// The first battle is practice against bots, already chosen: the player only has to start it.
class FirstBattleStep final : public ScreenStep<LobbyViewController> {
public:
    FirstBattleStep() : ScreenStep(true) {}

private:
    void Listen() override;
    void ExecuteStep() override;
    void Show() override;
    GameMode DesiredGameMode() const;
    bool IsDesiredGameModeSelected() const;
    void UpdateHighlights();
};

}  // namespace Stratolance
