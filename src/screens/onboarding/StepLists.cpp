#include "screens/hangar/HangarViewController.h"
#include "screens/lobby/LobbyViewController.h"

// Which steps of the introduction belong to which screen, in the order in which they are asked.
namespace Stratolance {

std::vector<std::string> HangarView::OnboardingSteps() const {
    return {"IntroductionStep", "HighlightBattleInstructionsStep", "HighlightBattleStep",
            "HighlightWorkshopInstructionsStep", "HighlightWorkshopStep"};
}

std::vector<std::string> LobbyView::OnboardingSteps() const {
    return {"FirstBattleStep"};
}

}  // namespace Stratolance
