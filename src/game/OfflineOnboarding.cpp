/*
 * Starts the game straight into the tutorial, using only what is on the device. It sets up the
 * parts of a normal start that the tutorial needs, with the default configuration in place before
 * anything reads it, then waits for the tutorial scene behind a loading view. As a coroutine it
 * returns to its caller at that wait, so the GameInitializer must stay alive until it has
 * finished.
 */
#include "analytics/AnalyticsEvent.h"
#include "core/audio/AudioManager.h"
#include "core/input/ControllerInputManager.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/ControllerInputData.h"
#include "game/DeepLinkManager.h"
#include "game/GameInitializer.h"
#include "game/GameReports.h"
#include "game/NotificationsManager.h"
#include "libs/installation/DeviceInfo.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/facts/MetagameAnalyticsFacts.h"
#include "metagame/facts/MetagameBadgeFacts.h"
#include "metagame/platform/PlatformSetup.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/requests/QueuedRequestHandler.h"
#include "screens/ViewControllerFactory.h"
#include "screens/match/GameplayInitializer.h"
#include "standins/metagame/LocalServer.h"
#include "ui/framework/Framework.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {

Engine::Task<> GameInitializer::InitializeOfflineOnboarding() {
    constexpr const char* Requester = "tutorial";
    reports = std::make_unique<GameReports>();
    Framework::Current().SetRootScene(Engine::World::Current().GetScenes().Active());
    wireframe = std::make_unique<SceneWireframe>(game.factory);
    wireframe->SetAndroidInputHandler(std::make_unique<AndroidKeyInput>(game.keys));
    wireframe->PresentLoadingView(Requester);

    // Without a server, use the configuration that is part of the game.
    const ContentConfiguration content;
    content.SetDefaults(game.configs);
    game.configs.SetupAuthenticationConfigs(content.ClientConfig());
    // The caches aren't created in this method, so they must already exist when it is called.
    game.factory.Inject(nullptr, *wireframe, *caches, nullptr);
    GameplayInitializer& gameplay = *game.appDelegate.GetGameplayInitializer();
    gameplay.Inject(*wireframe, *caches);
    // The facts are passed on by reference, so they are kept in a member instead of a local
    // variable.
    analyticsFacts = std::make_unique<MetagameAnalyticsFacts>(*caches);
    AnalyticsManager::Setup(*analyticsFacts, game.configs);
    // Before the player quits, nothing is registered: as long as they have no account, only the messages for players
    // who don't return are true, not those about fuel or boxes.
    notifications = std::make_unique<NotificationsManager>(*caches, game.configs, game.collections.lootboxes);
    // The callback uses notifications through this object. Since subscriptions is declared after
    // notifications, it is destroyed first, and the callback can't run on a deleted manager.
    subscriptions += Engine::World::Current().OnQuit.Subscribe([this] { notifications->ScheduleNotifications(); });
    AudioManager::Initialize();
    ControllerInputManager::Initialize(game.configs.ControllerInputData());
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::Gameplay);

    co_await gameplay.LoadTutorialScene();
    wireframe->PresentToastView();
    // The name must be the one given to PresentLoadingView, hence the shared constant. Dismissing
    // the view only after the wait keeps it up while the scene loads.
    wireframe->DismissLoading(Requester);
    GameReports::ReportDevice(caches->player->PlayerId());
    AnalyticsEvent("GameInitializedOfflineOnboarding")("CountryCode", Dravo::Region::Id()).Send();
    PlatformSetup::RequestAgeAssurance();
}

}  // namespace Stratolance
