#include "data/aircraft/AircraftData.h"
#include "metagame/PlayedGame.h"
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
