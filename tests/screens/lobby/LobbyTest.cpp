#include <gmock/gmock.h>

#include "metagame/matchmaking/MetagameMatchParamsCache.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/match_found.pb.h"
#include "protocol/economy/energy.pb.h"
#include "screens/ScreenTest.h"
#include "screens/lobby/FuelConfirmationViewController.h"
#include "screens/lobby/GameModeSelectionViewController.h"
#include "screens/lobby/LobbyViewController.h"
#include "screens/match/GameplayInitializer.h"
#include "ui/framework/popups/GenericPopupViewController.h"

using namespace Stratolance;

namespace {

/// A player in the lobby, and a server that answers when the test says so.
class LobbyTest : public ScreenTest {
protected:
    LobbyTest() {
        app.initializer = &initializer;
        initializer.Inject(wireframe, caches);
        protos::Energy energy;
        energy.set_charges(5);
        energy.set_free_recharge_started_at_unix(Engine::DateTime::SystemNow().ToUnixSeconds());
        caches.energy->UpdateCache(energy);
        caches.matchParams->Update(GameMode::Online("payload"), "desert");
        wireframe.PresentViewController(factory.CreateLobbyViewController());
        Run(40);
        lobby = world.FindFirst<LobbyView>();
    }

    GameplayInitializer initializer{factory, configs, collections};
    LobbyView* lobby = nullptr;
};

TEST_F(LobbyTest, SearchesOnceAndCanStartAgainAfterTheSearchIsGivenUp) {
    lobby->startButton->button->Click();
    lobby->startButton->button->Click();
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

TEST_F(LobbyTest, OffersFuelToPlayersWithoutAnyAndThenStartsTheMatch) {
    caches.energy->Consume(5);
    caches.player->UpdatePlayerHardCurrency(10'000);
    lobby->startButton->button->Click();
    Run(40);
    EXPECT_TRUE(client.Routes().empty());
    FuelConfirmationView* question = world.FindFirst<FuelConfirmationView>();
    ASSERT_TRUE(question);
    question->refillButton->Click();
    question->refillButton->Click();
    Run(5);
    ASSERT_THAT(client.Routes(), testing::ElementsAre("metagame.energyHandler.buyRefill"));
    EXPECT_EQ(caches.energy->Charges(), caches.energy->MaxCharges());
    client.Answer(protos::Response());
    Run(40);
    EXPECT_THAT(client.Routes(), testing::ElementsAre("metagame.matchmakingHandler.findMatch"));
    EXPECT_FALSE(world.FindFirst<FuelConfirmationView>());
}

TEST_F(LobbyTest, LeadsToTheShopWhenARefillCantBePaid) {
    caches.energy->Consume(5);
    caches.player->UpdatePlayerHardCurrency(0);
    lobby->startButton->button->Click();
    Run(40);
    world.FindFirst<FuelConfirmationView>()->refillButton->Click();
    Run(60);
    EXPECT_TRUE(client.Routes().empty());
    EXPECT_FALSE(world.FindFirst<FuelConfirmationView>());
    EXPECT_TRUE(world.FindFirst<GenericPopupView>());
}

}  // namespace
