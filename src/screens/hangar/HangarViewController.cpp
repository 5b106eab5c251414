#include "screens/hangar/HangarViewController.h"

#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "screens/ViewControllerFactory.h"

namespace Stratolance {

void HangarViewController::Present() {
    subscriptions += caches.player->AddCacheObserverCallback(
        [this](const MetagamePlayerCache& player) { view->playerNameText->SetText(player.Name()); });
}

}  // namespace Stratolance
