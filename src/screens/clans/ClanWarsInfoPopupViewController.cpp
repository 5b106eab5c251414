/*
 * Connects the buttons of the popup: two close it, and the third plays the click sound and
 * presents the clan leaderboard, through a subscription that the controller keeps.
 */
#include "screens/clans/ClanWarsInfoPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "screens/leaderboard/LeaderboardViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<ClanWarsInfoPopupView> registered;

void ClanWarsInfoPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->rankButton->OnClick.Subscribe([this] {
        FeedbackManager::PlayGeneralButton();
        PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::Clans));
    });
}

}  // namespace Stratolance
