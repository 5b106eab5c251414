#include "screens/events/RewardDetailsPopupViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<RewardDetailsPopupView> registered;

void RewardDetailsPopupViewController::Present() {
    view->rewardsList->SetupRewards(*this, simpleRewards, true);
    for (auto& button : {view->okButton, view->closeButton, view->backdrop}) {
        subscriptions += button->OnClick.Subscribe([this] { SelfDismiss(); });
    }
}

}  // namespace Stratolance
