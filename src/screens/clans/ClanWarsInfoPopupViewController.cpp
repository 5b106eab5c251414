#include "screens/clans/ClanWarsInfoPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "screens/leaderboard/LeaderboardViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<ClanWarsInfoPopupView> registered;

void ClanWarsInfoPopupViewController::Present() {
    for (auto& button : {view->closeButton, view->backdrop}) {
        subscriptions += button->OnClick.Subscribe([this] { Back(); });
    }
    subscriptions += view->rankButton->OnClick.Subscribe([this] {
        FeedbackManager::PlayGeneralButton();
        PresentViewController(factory.CreateLeaderboardViewController(LeaderboardType::Clans));
    });
}

}  // namespace Stratolance
