#include "screens/hangar/HangarViewController.h"

#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/GameplayInitializer.h"

namespace Stratolance {

void HangarViewController::Present() {
    subscriptions += caches.player->AddCacheObserverCallback(
        [this](const MetagamePlayerCache& player) { view->playerNameText->SetText(player.Name()); });
    // Until there is a lobby to choose in
    subscriptions += view->battleButton->OnClick.Subscribe([this] {
        gameplay->SetupForPractice("deathmatch", "archipelago", 1);
        gameplay->LoadMatchScene();
    });
}

}  // namespace Stratolance
