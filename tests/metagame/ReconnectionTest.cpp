/*
 * Checks what happens to requests that a player makes while the connection is lost. The tests stop
 * the request queue, cut the connection, make requests, then connect, log in and resume the queue.
 * Results are judged on both sides: by the player's own caches and events, and by what the server
 * tells a new run or another player. This order of calls matters, since requests should leave the
 * queue only after the new login.
 */
#include "data/aircraft/AircraftData.h"
#include "metagame/PlayedGame.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/party/MetagamePartyRequestor.h"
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
        // Stopped before the connection is cut, so that the purchase below waits in the queue
        // until ResumeRequests.
        game.requestHandler.StopRequests();
        game.client.ForceDisconnect();
        Support::RunUntil(world, [&] { return game.client.IsDisconnected(); });
        const MetagameAircraft& jet = *game.caches.aircrafts->SelectedAircraft();
        const auto& [part, level] = *jet.upgrades.begin();
        game.requestors.purchase->PurchaseAircraftUpgrade(
            AircraftPartUpgrade::BuildUpgradeConfigName(jet.aircraftId, part, level + 1), game.Success(), game.failure);
        // The price is deducted locally at once, although the server hasn't heard of the purchase.
        left = player.SoftCurrency();
        EXPECT_LT(left, before);

        game.client.Reconnect();
        Support::RunUntil(world, [&] { return game.client.IsConnected(); });
        ASSERT_TRUE(Support::Await(world, game.requestors.authentication->Authenticate()));
        // The login has just brought the account without the purchase, and this must not give the
        // coins back.
        EXPECT_EQ(player.SoftCurrency(), left);
        game.requestHandler.ResumeRequests();
        game.Finish();
    }
    // The first run has ended, so this one logs in to the same account and shows what the server
    // has stored.
    EXPECT_EQ(PlayedGame(world, server).caches.player->SoftCurrency(), left);
}

namespace {

/// A player who looks for a match, in a world of their own.
struct Searcher {
    // Counts the events from the server that a search has begun or a match was found, which shows
    // what the server really did.
    explicit Searcher(const LocalServer& server) : game(world, server) {
        events += game.requestors.matchmaking->OnMatchAwait.Subscribe([this](auto&) { ++searches; });
        events += game.requestors.matchmaking->OnMatchFound.Subscribe([this](auto&) { ++matches; });
    }
    void FindMatch() { game.requestors.matchmaking->FindMatch("eu", "payload", {}, game.Success()); }
    void RunUntil(const std::function<bool()>& reached, Support::Place place = Support::Place::current()) {
        // A test with two searchers has two worlds, so each must be made the current one while it
        // runs.
        const Engine::World::Use use(world);
        Support::RunUntil(world, reached, place);
    }
    void Disconnect() {
        game.requestHandler.StopRequests();
        game.client.ForceDisconnect();
        RunUntil([&] { return game.client.IsDisconnected(); });
    }
    /// Logs in again and waits until all requests have succeeded.
    void Reconnect() {
        game.client.Reconnect();
        RunUntil([&] { return game.client.IsConnected(); });
        ASSERT_TRUE(Support::Await(world, game.requestors.authentication->Authenticate()));
        game.requestHandler.ResumeRequests();
        // Only requests that were given Success() are counted here. A failure isn't checked and
        // would keep this waiting.
        RunUntil([&] { return game.successes == game.expected; });
    }

    // The world is declared before the game because the game is built with it, and the
    // subscriptions come last because they refer to the game's requestor.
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
    // The server must already have one player waiting, so that a search it receives can lead to a
    // match.
    other.RunUntil([&] { return other.searches == 1; });
    player.Disconnect();
    // All three calls are made offline. Had the cancelled search reached the server too, the
    // player would see two searches instead of one.
    player.game.requestors.matchmaking->FindMatch("eu", "payload");
    player.game.requestors.matchmaking->CancelMatch();
    player.FindMatch();
    player.Reconnect();
    EXPECT_EQ(player.searches, 1) << "the first search was cancelled before the server knew about it";
    EXPECT_EQ(player.matches, 1);
    other.RunUntil([&] { return other.matches == 1; });
}

TEST(Reconnection, APartyDoesNotStartWithAMemberWhoIsNoLongerReady) {
    // Readiness can be withdrawn in two ways, and each is tried with a new server and new players.
    for (const bool leaves : {false, true}) {
        SCOPED_TRACE(leaves ? "leaves the party" : "isn't ready");
        const LocalServer server({.content = "content"});
        Searcher other(server), player(server);
        PlayedGame& game = player.game;
        MetagamePartyRequestor &party = *game.requestors.party, &otherParty = *other.game.requestors.party;
        otherParty.CreateParty("payload", "eu");
        other.RunUntil([&] { return other.game.caches.party->HasParty(); });
        party.JoinParty(other.game.caches.party->PartyId());
        player.RunUntil([&] { return game.caches.party->PartySize() == 2; });
        otherParty.SetReady(true, other.game.Success());
        // The other member's readiness has to reach the server first. The player's would then be
        // the last one missing.
        other.RunUntil([&] { return other.game.successes == 1; });
        player.Disconnect();
        // Both requests are made offline. If the server acted on the first without regard to the
        // second, the party would start a search, which the counts below would show.
        party.SetReady(true, game.Success());
        leaves ? party.LeaveParty(game.Success()) : party.SetReady(false, game.Success());
        player.Reconnect();
        EXPECT_EQ(player.searches, 0);
        EXPECT_EQ(player.matches, 0);
    }
}
