#include <gmock/gmock.h>

#include "core/IAppDelegate.h"
#include "core/audio/AudioManager.h"
#include "core/ticks/TickSystem.h"
#include "data/ContentConfiguration.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "engine/ui/Screen.h"
#include "metagame/Support.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/match_found.pb.h"
#include "screens/ViewControllerFactory.h"
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/match/GameplayInitializer.h"

using namespace Stratolance;

namespace {

class LobbyApp final : public NullAppDelegate {
public:
    GameplayInitializer* GetGameplayInitializer() override { return initializer; }
    GameplayInitializer* initializer = nullptr;
};

/// A player in the lobby, and a server that answers when the test says so.
class LobbyTest : public testing::Test {
protected:
    LobbyTest() {
        Engine::Screen::Of(world).SetSize({1280, 720});
        AudioManager::Create();
        const ContentConfiguration content;
        content.SetDefaults(configs);
        configs.SetupAuthenticationConfigs(content.ClientConfig());
        ticks.Initialize();
        app.initializer = &initializer;
        factory.Inject(&client, wireframe, caches, &requestors);
        initializer.Inject(wireframe, caches);
        caches.matchParams->Update(GameMode::Online("payload"), "desert");
        wireframe.PresentViewController(factory.CreateLobbyViewController());
        Run(40);
        lobby = world.FindFirst<LobbyView>();
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) world.RunFrame(0.02);
    }

    Engine::World world{{.content = "content"}};
    LobbyApp app;
    RemoteConfigCollection configs;
    GameCollections collections{configs};
    TickSystem& ticks = Engine::Entity::Create("Ticks").Add<TickSystem>();
    MetagameCacheCollection caches{configs, collections, ticks};
    FakeMetagameClient client;
    QueuedRequestHandler requestHandler{app, client};
    MetagameRequestorCollection requestors{client, requestHandler, caches, configs, collections, ticks};
    ViewControllerFactory factory{configs, collections, app};
    GameplayInitializer initializer{factory, configs, collections};
    SceneWireframe wireframe{factory};
    LobbyView* lobby = nullptr;
};

TEST_F(LobbyTest, SearchesOnceAndCanStartAgainAfterTheSearchIsGivenUp) {
    lobby->startButton->Click();
    lobby->startButton->Click();
    Run(5);
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.matchmakingHandler.findMatch"));

    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(40);
    ASSERT_TRUE(world.FindFirst<MatchmakingView>());
    requestors.matchmaking->OnMatchError(protos::MatchErrorPush());
    Run(5);
    MatchmakingView& search = *world.FindFirst<MatchmakingView>();
    EXPECT_TRUE(search.errorView->ActiveInHierarchy());
    search.backButton->Click();
    Run(40);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>());
}

TEST_F(LobbyTest, GoesBackToAPartyMemberWhoseFriendIsNotReadyAnyMore) {
    Party party;
    party.leaderId = "friend";
    party.members = {{.playerId = caches.player->PlayerId(), .profile = {}, .readyData = ConsumableLoadouts()},
                     {.playerId = "friend", .profile = {}, .readyData = ConsumableLoadouts()}};
    caches.party->UpdateParty("ABCD", party);
    Run(5);
    EXPECT_TRUE(lobby->cancelButton->Owner().ActiveInHierarchy());
    EXPECT_FALSE(lobby->gameModeButton->Interactable());
    requestors.matchmaking->OnMatchAwait(protos::MatchAwaitPush());
    Run(40);
    ASSERT_TRUE(world.FindFirst<MatchmakingView>());

    party.members[1].readyData.reset();
    caches.party->UpdateParty("ABCD", party);
    Run(40);
    EXPECT_FALSE(world.FindFirst<MatchmakingView>());
}

}  // namespace
