/*
 * Names the steps that belong to three screens. Each name must match a class registered through
 * RegisterSteps exactly, because OnboardingStep::Make returns null for a name it doesn't find.
 */
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/workshop/UpgradeStoreViewController.h"

// The onboarding steps of each screen, in the order in which they are checked.
namespace Stratolance {

std::vector<std::string> LobbyView::OnboardingSteps() const {
    return {"FirstBattleStep", "EquipConsumablesBattleViewStep", "SecondBattleStep"};
}

// The two payload steps share the conditions in UnlockedPayloadStep::ExecuteStep, so both can
// become due on the same visit.
std::vector<std::string> GameModeSelectionView::OnboardingSteps() const {
    return {"FirstBattleGameModeSelectionStep", "SecondBattleGameModeSelectionStep", "UnlockedPayloadInstructionsStep",
            "UnlockedPayloadHighlightStep"};
}

std::vector<std::string> UpgradeStoreView::OnboardingSteps() const {
    return {"HighlightPurchaseUpgradeInstructionsStep", "HighlightPurchaseUpgradeStep", "HighlightClaimUpgradeStep",
            "ScrollUpgradesStep"};
}

}  // namespace Stratolance
