/*
 * Sends randomly damaged packets to a real server and a real client and checks that both keep
 * working. The Mutator serializes a set of valid packets once and then hands out changed copies.
 * In one test a plain client sends them to the server of the fixture; in the other a bare server
 * sends them to a client. Each round sends a batch and runs one step, so that the packets are
 * processed while more follow. The random seed is fixed, so a failure can be repeated.
 */
#include "match/net/sync/BaseClient.h"
#include "match/net/sync/BaseServer.h"
#include "match/net/sync/SyncNetwork.h"
#include "match/net/sync/SyncRPC.h"

using namespace SyncKit;

namespace {
/// Takes valid packets and changes them in a few places.
class Mutator {
public:
    Mutator() {
        // Needed just while the packets are serialized. What is kept are plain bytes, which don't
        // depend on it.
        Engine::World world;
        auto add = [&](const SyncPacket& packet) {
            originals.push_back(SyncManager::Current().Protocol().Serialize(&packet));
        };
        auto pose = [](uint64_t peer) {
            SchemeWriter writer;
            writer.Write(Engine::Vector3{float(peer), 2, 3});
            writer.Write(Engine::Quaternion());
            writer.Write(Engine::Vector3::One);
            return writer.ToBinary();
        };
        // The packets of one peer share the same uid, so a spawn can be followed by a matching
        // sync or destroy.
        for (uint64_t peer : {0, 1, 2}) {
            SyncPacket_Handshake handshake;
            handshake.peerId = peer;
            add(handshake);
            SyncPacket_Spawn spawn;
            spawn.templatePath = "Ball";
            spawn.uid = {peer, 1};
            spawn.data = pose(peer);
            add(spawn);
            SyncPacket_Sync sync;
            sync.uid = spawn.uid;
            sync.filter = SyncFilter{SyncFilter::AllGroups, Engine::Vector3{1, 2, 3}, 5, {1}, {2}};
            sync.data = spawn.data;
            add(sync);
            SyncPacket_Destroy destroy;
            destroy.uid = spawn.uid;
            add(destroy);
            SyncPacket_DestroyPeer leave;
            leave.peerId = peer;
            add(leave);
        }
        add(SyncPacket_Timestamp());
        add(SyncPacket_SetContext());
        SyncPacket_RPC call;
        call.data = "\x02hi";
        add(call);
    }

    std::string Next() {
        std::string bytes = originals[size_t(random.Range(0, int(originals.size())))];
        // Makes up to three changes, and none at all in about a quarter of the cases, so that
        // valid packets get through as well. Truncation can empty the packet, and then there is no
        // position left to pick.
        for (int changes = random.Range(0, 4); changes > 0 && !bytes.empty(); --changes) {
            const size_t at = size_t(random.Range(0, int(bytes.size())));
            switch (random.Range(0, 4)) {
                case 0:
                    bytes.resize(at);
                    break;
                case 1:
                    bytes.insert(at, size_t(random.Range(1, 9)), char(random.Next()));
                    break;
                // Covers two of the four cases, so overwriting is the most frequent change. FF is
                // favoured because its top bit makes a compressed number run on into the following
                // bytes.
                default:
                    bytes[at] = char(random.Range(0, 3) == 0 ? 0xFF : random.Next());
            }
        }
        return bytes;
    }

private:
    std::vector<std::string> originals;
    Engine::Random random{11};
};

struct HostileServer : BaseServer {
    using BaseServer::BaseServer;
    void OnConnected(Connection& connection) override { victim = &connection; }
    void OnDisconnected(Connection&) override { victim = nullptr; }
    void OnReceivePacket(Connection&, std::string_view) override {}
    // Null while no client is connected. Packets may only be sent through it after checking, since
    // the connection can end between rounds.
    Connection* victim = nullptr;
};

constexpr int Rounds = 300, PacketsPerRound = 20;
}  // namespace

TEST_F(SyncNetwork, TheServerHandlesAnyPacket) {
    templates.Add("Ball", "Both", {{{"type", "TransformSyncer"}}});
    Mutator mutator;
    Client hostile("127.0.0.1", port, "key");
    size_t most = 0;
    for (int i = 0; i < Rounds; ++i) {
        hostile.Connect();
        hostile.Process();
        for (int n = 0; n < PacketsPerRound; ++n) hostile.Send(mutator.Next(), true);
        RunSteps(1);
        most = std::max(most, server.ObjectCount());
    }
    // Shows that some spawns were accepted. Otherwise the test would pass without having reached
    // the code behind the packet reader.
    EXPECT_GT(most, 0u);
    // Up to 300 * 20 = 6000 packets are sent, so this also checks that the number of objects stays
    // bounded.
    EXPECT_LE(most, 1000u);
    hostile.Terminate();
    // The objects must vanish with the connection, and after that an ordinary client must still be
    // able to join.
    Run([&] { return server.ObjectCount() == 0; });
    AddConnectedClient();
}

TEST_F(SyncNetwork, AClientHandlesAnyPacket) {
    templates.Add("Ball", "Both", {{{"type", "TransformSyncer"}}});
    Mutator mutator;
    // Port 0 lets the system choose a free port, which is then read back for the client.
    HostileServer hostile(0, "key");
    size_t most = 0;
    SyncPeer& client = AddPeer();
    client.In([&](SyncManager& manager) { manager.StartClient("127.0.0.1", hostile.Port(), "key"); });
    for (int i = 0; i < Rounds; ++i) {
        hostile.Process();
        for (int n = 0; n < PacketsPerRound && hostile.victim; ++n) hostile.victim->Send(mutator.Next(), true);
        RunSteps(1);
        most = std::max(most, client.ObjectCount());
    }
    EXPECT_GT(most, 0u);
    // Unlike the sender in the server test, this client connects once, so it must still be
    // connected after all rounds.
    EXPECT_TRUE(Connected(client));
    client.In([](SyncManager& manager) { manager.Stop(); });
    RunSteps(2);
    EXPECT_EQ(client.ObjectCount(), 0u);
}
