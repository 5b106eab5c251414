/*
 * Plays a server and its clients against each other in one process and checks which objects each
 * of them sees. Every wait names the peers that are stepped, so a test has to list all those whose
 * messages it needs. The fixture starts the server on a port chosen at run time, which the clients
 * then use. It also names the templates that clients may spawn, so a request can fail either for
 * its template's name or for its spawn type.
 */
#include <list>

#include <gtest/gtest.h>

#include "match/net/sync/BaseClient.h"
#include "match/net/sync/SyncPeers.h"

using namespace SyncKit;

namespace {
// The peers are kept in a list because AddPeer hands out references, which stay valid when a list
// grows.
struct SyncTest : testing::Test {
    TemplateFolder templates;
    std::list<SyncPeer> peers;
    // Has to follow the templates and the list, since AddPeer uses both and members are
    // initialised in the order of their declaration.
    SyncPeer& server = AddPeer();
    int port = 0;

    SyncTest() {
        templates.Add("Tower", "Server", {{{"type", "TransformSyncer"}}});
        templates.Add("Ball", "Both", {{{"type", "TransformSyncer"}}});
        templates.Add("Secret", "Both", {{{"type", "TransformSyncer"}}});
        port = server.In([](SyncManager& manager) {
            // Port 0 lets the system pick a free one, so the real number is known only after the
            // start.
            manager.StartServer(0, "key");
            manager.AllowClientTemplate("Ball");
            // Tower is allowed by name but has the spawn type "Server", while Secret has the type
            // "Both" but isn't allowed by name. Each therefore fails just one of the two checks
            // when a client makes it.
            manager.AllowClientTemplate("Tower");
            return manager.Port();
        });
    }
    // Removes the peers from the back, as the destructor of a list promises no order.
    ~SyncTest() override {
        while (!peers.empty()) peers.pop_back();  // worlds end in reverse
    }
    SyncPeer& AddPeer() { return peers.emplace_back(templates); }
    SyncPeer& AddClient(const char* key = "key") {
        SyncPeer& client = AddPeer();
        client.In([&](SyncManager& manager) { manager.StartClient("127.0.0.1", port, key); });
        return client;
    }
    static bool Connected(SyncPeer& peer) {
        return peer.In([](SyncManager& manager) { return manager.IsConnected(); });
    }
};
}  // namespace

TEST_F(SyncTest, ClientsSeeWhatTheServerOwns) {
    SyncObject& tower = server.Make("Tower");
    // No client exists yet, so only the server is stepped. The tower has its id afterwards.
    RunSteps({&server}, 2);
    ASSERT_TRUE(tower.IsOnline());
    const Uid uid = *tower.GetUid();
    EXPECT_EQ(uid, (Uid{0, 0}));

    // The client joins after this change, so it must find the tower in its new place at once,
    // without a later update.
    tower.Owner().SetPosition({1, 2, 3});
    SyncPeer& client = AddClient();
    RunUntil({&server, &client}, [&] { return client.Object(uid) != nullptr; });
    EXPECT_EQ(client.Object(uid)->Owner().Position(), (Engine::Vector3{1, 2, 3}));

    tower.Owner().SetPosition({4, 5, 6});
    RunUntil({&server, &client}, [&] { return client.Object(uid)->Owner().Position().x == 4; });
    tower.Owner().Destroy();
    RunUntil({&server, &client}, [&] { return !client.Object(uid); });
}

TEST_F(SyncTest, ObjectsOfAClientLiveAsLongAsItsConnection) {
    // Both clients connect during the same wait, so the test doesn't assume which of them gets
    // which id and reads the ball's id from the ball.
    SyncPeer &ann = AddClient(), &bob = AddClient();
    RunUntil({&server, &ann, &bob}, [&] { return Connected(ann) && Connected(bob); });
    SyncObject& ball = ann.Make("Ball");
    ann.Make("Secret");  // the server doesn't let clients make these
    SyncObject& tower = ann.Make("Tower");
    // Becomes false when the refused tower is destroyed at Ann's, where the plain reference would
    // dangle.
    const Engine::Ref<SyncObject> refused = &tower;
    RunUntil({&server, &ann, &bob}, [&] { return bob.ObjectCount() == 1; });
    // Bob has the ball by now. These steps would let a tower or a secret that slipped through
    // reach the counts below.
    RunSteps({&server, &ann, &bob}, 10);
    EXPECT_FALSE(refused);
    EXPECT_EQ(server.ObjectCount(), 1u);
    const Uid uid = *ball.GetUid();

    ball.Owner().SetPosition({7, 0, 0});
    RunUntil({&server, &ann, &bob}, [&] { return bob.Object(uid)->Owner().Position().x == 7; });

    ann.In([](SyncManager& manager) { manager.Stop(); });
    // Stopping takes the ball offline at once but leaves it in Ann's world, so it can still be
    // asked. The other peers have to notice the end of the connection and drop their copies.
    EXPECT_FALSE(ball.IsOnline());
    RunUntil({&server, &ann, &bob}, [&] { return bob.ObjectCount() == 0 && server.ObjectCount() == 0; });
}

TEST_F(SyncTest, ServerTakesStateFromTheOwnerOnly) {
    SyncPeer &ann = AddClient(), &bob = AddClient();
    RunUntil({&server, &ann, &bob}, [&] { return Connected(ann) && Connected(bob); });
    // Waits until Bob has a copy, because he looks the ball up by this id below and dereferences
    // the result.
    const Uid uid = [&] {
        SyncObject& ball = ann.Make("Ball");
        RunUntil({&server, &ann, &bob}, [&] { return bob.ObjectCount() == 1; });
        return *ball.GetUid();
    }();
    bob.In([&](SyncManager& manager) {
        SyncObject& ball = *manager.Objects().GetSyncObject(uid);
        ball.Owner().SetPosition({9, 9, 9});
        // The flag sends the state although the ball is Ann's, so it is up to the server to turn
        // it down.
        ball.SyncAllBehaviours(SyncBehaviour::IgnoreOwnership);
        SyncPacket_Destroy destroy;
        destroy.uid = uid;
        manager.Transmit(destroy, true);
    });
    // Nothing must change, which can't be awaited. Half a second of steps lets Bob's state and his
    // destroy packet arrive first.
    RunSteps({&server, &ann, &bob}, 25);
    ASSERT_TRUE(server.Object(uid));
    EXPECT_EQ(server.Object(uid)->Owner().Position(), Engine::Vector3());
}

TEST_F(SyncTest, RestartedServerGivesNumbersAnewWithoutMixingPeersUp) {
    SyncPeer &ann = AddClient(), &bob = AddClient();
    RunUntil({&server, &ann, &bob}, [&] { return Connected(ann) && Connected(bob); });
    ann.Make("Ball");
    bob.Make("Ball");
    auto allThere = [&] { return server.ObjectCount() == 2 && ann.ObjectCount() == 2 && bob.ObjectCount() == 2; };
    RunUntil({&server, &ann, &bob}, allThere);
    int left = 0;
    server.In([&](SyncManager& manager) {
        // Counts the clients that the server reports as gone. Its own disconnection must not be
        // reported as their leaving, so the count stays 0.
        manager.ServerOnClientLeave = [&](uint64_t) { ++left; };
        manager.Disconnect();
    });
    EXPECT_EQ(server.ObjectCount(), 0u);
    // Both come back by themselves and bring their objects along.
    RunUntil({&server, &ann, &bob}, [&] { return ann.ObjectCount() < 2 && bob.ObjectCount() < 2; });
    RunUntil({&server, &ann, &bob}, allThere);
    // The counts could be right for a moment only. 25 more steps would reveal objects that are
    // registered twice or removed late.
    RunSteps({&server, &ann, &bob}, 25);
    EXPECT_TRUE(allThere());
    EXPECT_EQ(left, 0);
}

TEST_F(SyncTest, WrongKeyIsRefused) {
    SyncPeer& client = AddClient("other");
    // The client never gets a result to wait for, so 50 steps have to do.
    RunSteps({&server, &client}, 50);
    EXPECT_FALSE(Connected(client));
}
