/*
 * Runs a server and its clients through the life of synchronised objects: spawning, movement,
 * destruction, refused requests, a restart of the server and a wrong key. The tests change objects
 * in one peer's world, step all worlds together and then look at the copies in the other worlds.
 * Expected changes are awaited with a condition. Where nothing may happen, a fixed number of steps
 * gives a wrong message the time to arrive.
 */
#include "match/net/sync/SyncNetwork.h"

using namespace SyncKit;

namespace {
struct SyncTest : SyncNetwork {
    // The server is already running here, because the base class is built first. Its templates
    // only have to exist before a peer makes an object from them.
    SyncTest() {
        templates.Add("Tower", "Server", {{{"type", "TransformSyncer"}}});
        templates.Add("Ball", "Both", {{{"type", "TransformSyncer"}}});
    }
};
}  // namespace

TEST_F(SyncTest, ClientsSeeObjectsOfTheServer) {
    SyncObject& tower = server.Make("Tower");
    // An object gets its id while the world runs, so GetUid may be dereferenced only after these
    // steps.
    RunSteps(2);
    ASSERT_TRUE(tower.IsOnline());
    const Uid uid = *tower.GetUid();
    EXPECT_EQ(uid, (Uid{0, 0}));

    // Set before the client joins, so the position has to arrive together with the new object.
    tower.Owner().SetPosition({1, 2, 3});
    SyncPeer& client = AddClient();
    Run([&] { return client.Object(uid) != nullptr; });
    EXPECT_EQ(client.Object(uid)->Owner().Position(), (Engine::Vector3{1, 2, 3}));

    tower.Owner().SetPosition({4, 5, 6});
    Run([&] { return client.Object(uid)->Owner().Position().x == 4; });
    tower.Owner().Destroy();
    Run([&] { return !client.Object(uid); });
}

TEST_F(SyncTest, ObjectsOfAClientExistAsLongAsItsConnection) {
    SyncPeer &ann = AddConnectedClient(), &bob = AddConnectedClient();
    SyncObject& ball = ann.Make("Ball");
    SyncObject& tower = ann.Make("Tower");
    // The server refuses a tower from a client, and Ann's own copy is then destroyed. The Ref can
    // tell that, whereas the plain reference must not be used any more.
    const Engine::Ref<SyncObject> refused = &tower;
    Run([&] { return bob.ObjectCount() == 1; });
    // Leaves time for the refusal to reach Ann, and for a tower that was let through to show up in
    // the counts.
    RunSteps(10);
    EXPECT_FALSE(refused);
    EXPECT_EQ(server.ObjectCount(), 1u);
    const Uid uid = *ball.GetUid();

    ball.Owner().SetPosition({7, 0, 0});
    Run([&] { return bob.Object(uid)->Owner().Position().x == 7; });

    ann.In([](SyncManager& manager) { manager.Stop(); });
    EXPECT_FALSE(ball.IsOnline());
    Run([&] { return bob.ObjectCount() == 0 && server.ObjectCount() == 0; });
}

TEST_F(SyncTest, ClientsCreateOnlyObjectsThatAreMeantForThem) {
    std::ofstream(templates.path / "Lamp.json") << "{}";
    std::ofstream(templates.path / "RedBall.json") << R"({"template": "Ball", "components": ["TransformSyncer"]})";
    // Hands a spawn packet of peer 1 straight to the server's objects, without a connection. A
    // null result and an exception both count as a refusal.
    const auto accepts = [&](const std::string& path) {
        SyncPacket_Spawn spawn;
        spawn.templatePath = path;
        spawn.uid = {1, 0};
        SchemeWriter pose;
        pose.Write(Engine::Vector3());
        pose.Write(Engine::Quaternion());
        pose.Write(Engine::Vector3::One);
        spawn.data = pose.ToBinary();
        return server.In([&](SyncManager& manager) {
            try {
                return manager.Objects().Receive(spawn, 1) != nullptr;
            } catch (const std::exception&) {
                return false;
            }
        });
    };
    EXPECT_TRUE(accepts("Ball"));
    EXPECT_TRUE(accepts("RedBall"));
    // For a folder T this is "../T/Ball", which leads back to the existing file. It must be
    // refused for its form, not because nothing is found.
    const std::string outside = "../" + templates.path.filename().string() + "/Ball";
    // The length of 10 keeps the zero character after the nine characters of "Ball.json". A
    // function that takes C strings would stop there and see the name of a real file.
    for (const std::string& path : {std::string("Tower"), std::string("Lamp"), std::string("None"),
                                    std::string("./Ball"), outside, std::string("Ball.json\0", 10)}) {
        EXPECT_FALSE(accepts(path)) << path;
    }
}

TEST_F(SyncTest, TheServerAcceptsStateOnlyFromTheOwner) {
    SyncPeer &ann = AddConnectedClient(), &bob = AddConnectedClient();
    const Uid uid = [&] {
        SyncObject& ball = ann.Make("Ball");
        Run([&] { return bob.ObjectCount() == 1; });
        return *ball.GetUid();
    }();
    bob.In([&](SyncManager& manager) {
        SyncObject& ball = *manager.Objects().GetSyncObject(uid);
        // Bob alters his copy of Ann's ball, sends its state despite the ownership and also asks
        // for its destruction. The server must ignore both.
        ball.Owner().SetPosition({9, 9, 9});
        ball.SyncAllBehaviours(SyncBehaviour::IgnoreOwnership);
        SyncPacket_Destroy destroy;
        destroy.uid = uid;
        manager.Transmit(destroy, true);
    });
    // 25 steps of 0.02 seconds give both messages half a second to arrive.
    RunSteps(25);
    ASSERT_TRUE(server.Object(uid));
    EXPECT_EQ(server.Object(uid)->Owner().Position(), Engine::Vector3());
}

TEST_F(SyncTest, ARestartedServerAssignsNewIdsWithoutConfusingPeers) {
    SyncPeer &ann = AddConnectedClient(), &bob = AddConnectedClient();
    ann.Make("Ball");
    bob.Make("Ball");
    auto allThere = [&] { return server.ObjectCount() == 2 && ann.ObjectCount() == 2 && bob.ObjectCount() == 2; };
    Run(allThere);
    int left = 0;
    server.In([&](SyncManager& manager) {
        manager.ServerOnClientLeave = [&](uint64_t) { ++left; };
        manager.Disconnect();
    });
    EXPECT_EQ(server.ObjectCount(), 0u);
    // Both clients reconnect by themselves and register their objects again.
    Run([&] { return ann.ObjectCount() < 2 && bob.ObjectCount() < 2; });
    // Each client has lost the other's object by now, so a count of 2 means that the objects were
    // registered anew.
    Run(allThere);
    // The counts must also stay at 2: an object registered twice would show up during these steps.
    RunSteps(25);
    EXPECT_TRUE(allThere());
    EXPECT_EQ(left, 0);
}

TEST_F(SyncTest, AWrongKeyIsRefused) {
    SyncPeer& client = AddClient("other");
    // A refusal has no condition to wait for, so the client gets 50 steps, one second of its
    // world's time, in which it must not connect.
    RunSteps(50);
    EXPECT_FALSE(Connected(client));
}
