#include <gmock/gmock.h>

#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/match_found.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/match/GameplayInitializer.h"

using namespace Stratolance;

namespace {

/// A player in the lobby, and a server that answers when the test says so.
class LobbyTest : public ScreenTest {
protected:
    LobbyTest() {
        app.initializer = &initializer;
        initializer.Inject(wireframe, caches);
        caches.matchParams->Update(GameMode::Online("payload"), "desert");
        wireframe.PresentViewController(factory.CreateLobbyViewController());
        Run(40);
        lobby = world.FindFirst<LobbyView>();
    }

    GameplayInitializer initializer{factory, configs, collections};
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
