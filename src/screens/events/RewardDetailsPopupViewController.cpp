/*
 * Fills the popup's list with the controller's rewards and lets three buttons, the backdrop
 * included, close it.
 */
#include "screens/events/RewardDetailsPopupViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<RewardDetailsPopupView> registered;

void RewardDetailsPopupViewController::Present() {
    view->rewardsList->SetupRewards(*this, simpleRewards, true, true);
    CloseOnClick({view->okButton, view->closeButton, view->backdrop});
}

}  // namespace Stratolance
