#include "data/aircraft/AircraftData.h"
#include "metagame/PlayedGame.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/purchases/MetagamePurchaseRequestor.h"

using namespace Stratolance;

/// The login after a lost connection contains the account as it was before the player's latest purchases.
TEST(Reconnection, KeepsPurchasesOfANewPlayer) {
    Engine::World world{{.content = "content"}};
    world.Time().SetWallClock([] { return Engine::DateTime::SystemNow(); });
    const LocalServer server({.content = "content"});
    int64_t left = 0;
    {
        PlayedGame game(world, server);
        const MetagamePlayerCache& player = *game.caches.player;
        const int64_t before = player.SoftCurrency();
        game.requestHandler.StopRequests();
        game.client.ForceDisconnect();
        Support::RunUntil(world, [&] { return game.client.IsDisconnected(); });
        const MetagameAircraft& jet = *game.caches.aircrafts->SelectedAircraft();
        const auto& [part, level] = *jet.upgrades.begin();
        game.requestors.purchase->PurchaseAircraftUpgrade(
            AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1), game.Success(), game.failure);
        left = player.SoftCurrency();
        EXPECT_LT(left, before);

        game.client.Reconnect();
        Support::RunUntil(world, [&] { return game.client.IsConnected(); });
        ASSERT_TRUE(Support::Await(world, game.requestors.authentication->Authenticate()));
        EXPECT_EQ(player.SoftCurrency(), left);
        game.requestHandler.ResumeRequests();
        game.Finish();
    }
    EXPECT_EQ(PlayedGame(world, server).caches.player->SoftCurrency(), left);
}

namespace {

/// A player who looks for a match, in a world of their own.
struct Searcher {
    explicit Searcher(const LocalServer& server) : game(world, server) {
        events += game.requestors.matchmaking->OnMatchAwait.Subscribe([this](auto&) { ++searches; });
        events += game.requestors.matchmaking->OnMatchFound.Subscribe([this](auto&) { ++matches; });
    }
    void FindMatch() { game.requestors.matchmaking->FindMatch("eu", "payload", {}, game.Success()); }
    void RunUntil(const std::function<bool()>& reached) {
        const Engine::World::Use use(world);
        Support::RunUntil(world, reached);
    }

    Engine::World world{{.content = "content"}};
    PlayedGame game;
    int searches = 0, matches = 0;
    Engine::Subscriptions events;
};

}  // namespace

TEST(Reconnection, ACancelledSearchFindsNobody) {
    const LocalServer server({.content = "content"});
    Searcher other(server), player(server);
    other.FindMatch();
    other.RunUntil([&] { return other.searches == 1; });
    PlayedGame& game = player.game;
    game.requestHandler.StopRequests();
    game.client.ForceDisconnect();
    player.RunUntil([&] { return game.client.IsDisconnected(); });
    player.FindMatch();
    game.requestors.matchmaking->CancelMatch();
    player.FindMatch();
    game.client.Reconnect();
    player.RunUntil([&] { return game.client.IsConnected(); });
    ASSERT_TRUE(Support::Await(player.world, game.requestors.authentication->Authenticate()));
    game.requestHandler.ResumeRequests();
    player.RunUntil([&] { return game.successes == game.expected; });
    EXPECT_EQ(player.searches, 1) << "the first search was cancelled before the server knew about it";
    EXPECT_EQ(player.matches, 1);
    other.RunUntil([&] { return other.matches == 1; });
}
