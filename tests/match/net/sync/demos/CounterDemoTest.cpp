/*
 * Follows a demo counter from a client's call to the server and back to the client's text, and
 * starts the startup HUD in a world without graphics. The counter is made on the server, and its
 * copy on the client sends the request.
 */
#include "match/net/sync/demos/CounterDemo.h"

#include "match/net/sync/SyncNetwork.h"
#include "match/net/sync/demos/SyncStartupHUD.h"

using namespace SyncKit;
using Demos::Source::RPCHandlerComponent;

TEST_F(SyncNetwork, TheServerCountsForItsClients) {
    templates.Add("Counter", "Server", {{{"type", "RPCHandlerComponent"}, {"syncRPCDelay", 0.1}}});
    // Each world gets its own text named "ServerCount" before the counter is made, because the
    // client's copy shows its count there.
    for (SyncPeer* peer : {&server, &AddConnectedClient()}) {
        peer->In([](SyncManager&) { Engine::Entity::Create("ServerCount").Add<Engine::Text>(); });
    }
    // The client was added last, inside the list of the loop above.
    SyncPeer& client = peers.back();
    const SyncObject& counter = server.Make("Counter");
    Run([&] { return client.ObjectCount() == 1; });
    auto& remote = *client.Object(*counter.GetUid())->Get<RPCHandlerComponent>();
    client.In([&](SyncManager&) {
        remote.HandleClientRPC();
        remote.HandleServerRPC();  // This call is refused, because this peer isn't the server.
    });
    // The client doesn't count ahead: the number changes only when the server's answer arrives.
    EXPECT_EQ(remote.ServerCount(), 0);
    // Exactly 1 shows that just one of the two calls was counted.
    Run([&] { return remote.ServerCount() == 1; });
    EXPECT_EQ(counter.Get<RPCHandlerComponent>()->ServerCount(), 1);
    EXPECT_EQ(client.world.FindEntity("ServerCount")->Get<Engine::Text>()->GetText(), "Count: 1");
}

TEST(SyncStartupHUD, StartsAServerIfThereAreNoGraphics) {
    Engine::World world;
    world.GetPreferences().SetString("Nickname", "Ann");
    Engine::Json hud{{"type", "SyncStartupHUD"}, {"serverPort", 0}, {"pingIndicator", ""}};
    Engine::Entity& entity =
        Engine::MakeEntity({{"components", {{{"type", "Text"}}, hud}}}, world.GetScenes().Active(), nullptr, "test");
    world.RunFor(0.1);
    EXPECT_TRUE(SyncManager::Current().IsServer());
    EXPECT_EQ(entity.Get<Engine::Text>()->GetText(), "Ping 0 :: Loss 0 :: Load 0.00kb/s");
    // Starting up must leave a nickname that is already stored as it is.
    EXPECT_EQ(world.GetPreferences().GetString("Nickname"), "Ann");
}
