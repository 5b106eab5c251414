/*
 * Checks on which peers a remote call runs, and which caller's id they see, with one server and
 * two clients in one process. A test sends a call and then a Mark from the same peer, and steps
 * the network until the mark has run in every world. As calls keep their order, the call before it
 * has by then run or been dropped. Calls that run append their sender's id to a list of the world
 * they run in, and the fixture collects and empties these lists.
 */
#include "match/net/sync/SyncRPC.h"

#include <gmock/gmock.h>

#include "match/net/sync/SyncNetwork.h"

using namespace SyncKit;
using testing::ElementsAre;

namespace {
/// Ids of the peers whose calls ran in this world.
const Engine::WorldLocal<std::vector<uint64_t>> callers;

// The flags answer the three questions below, so one class gives kinds of calls that differ only
// in who may run them and who may ask for them.
template <bool Server, bool Clients, bool FromClients>
class Shout : public SyncRPC {
public:
    void OnSerialize(Scheme& scheme, uint64_t senderId, std::optional<SyncFilter>&) override {
        if (scheme.IsReading()) sender = senderId;
        // These lines serve both directions: a writer passes its own flag on, and a reader ends up
        // with the flag of the caller.
        bool valid = IsValid();
        scheme.Set(valid);
        SetIsValid(valid);
    }
    void OnExecute(float) override { callers->push_back(sender); }
    bool ShouldServerExecute() const override { return Server; }
    bool ShouldClientExecute() const override { return Clients; }
    bool ShouldServerAcceptClientRequests() const override { return FromClients; }

private:
    uint64_t sender = 99;  // Keeps this value if the call comes from this peer.
};
using ToAll = Shout<true, true, true>;
using ToServer = Shout<true, false, true>;
using FromServer = Shout<false, true, false>;

/// True in the worlds that the mark has reached.
const Engine::WorldLocal<bool> marked;
/// Follows other calls to everyone. Calls arrive in the order in which they were sent.
class Mark final : public ToAll {
    // Replaces the recording of the base class, so that a mark adds no id to the lists that the
    // tests compare.
    void OnExecute(float) override { *marked = true; }
};
const RegisterRPCs<FromServer, ToServer, ToAll, Mark> registered;

struct SyncRPCTest : SyncNetwork {
    // Ann is connected before Bob is added, so she gets id 1 and he gets id 2. The expected values
    // below rely on that.
    SyncPeer &ann = AddConnectedClient(), &bob = AddConnectedClient();

    /// Waits until all calls of a peer have arrived everywhere.
    void AwaitCalls(SyncPeer& caller) {
        // A mark left over from an earlier call would end the wait at once.
        for (SyncPeer& peer : peers) marked.Get(peer.world) = false;
        // With LoopbackExecute a client runs its own mark only when it comes back as a message, so
        // the wait also covers calls that return to their sender.
        caller.In([](SyncManager&) { Mark().Execute(SyncRPC::LoopbackExecute); });
        Run([&] { return std::ranges::all_of(peers, [](SyncPeer& peer) { return marked.Get(peer.world); }); });
    }

    /// Sends a call and waits until it has reached everyone. Returns the ids of its callers on the server, at Ann's and
    /// at Bob's.
    template <class Call>
    std::vector<std::vector<uint64_t>> Execute(SyncPeer& caller, int options = SyncRPC::None,
                                               std::optional<SyncFilter> filter = {}, bool valid = true) {
        caller.In([&](SyncManager&) {
            Call call;
            call.SetIsValid(valid);
            call.Execute(options, filter);
        });
        AwaitCalls(caller);
        std::vector<std::vector<uint64_t>> all;
        for (SyncPeer* peer : {&server, &ann, &bob}) {
            // The exchange also empties the list, so the next call in the same test starts without
            // old ids.
            all.push_back(std::exchange(callers.Get(peer->world), {}));
        }
        return all;
    }
};
// Must equal the initial value of Shout::sender, and differ from the ids 0, 1 and 2 of the peers.
constexpr uint64_t Here = 99;
using Callers = std::vector<uint64_t>;
}  // namespace

// Each row lists the server, Ann and Bob. The first gives {1}, {99}, {1}: the server and Bob read
// Ann's id from a message, while Ann runs the object she made herself.
TEST_F(SyncRPCTest, CallsRunOnTheRightPeers) {
    const Callers none, here{Here}, byAnn{1}, byServer{0};
    EXPECT_THAT(Execute<ToAll>(ann), ElementsAre(byAnn, here, byAnn));
    EXPECT_THAT(Execute<ToAll>(ann, SyncRPC::LoopbackExecute), ElementsAre(byAnn, byAnn, byAnn));
    EXPECT_THAT(Execute<ToAll>(ann, SyncRPC::DoNotExecuteLocally), ElementsAre(byAnn, none, byAnn));
    EXPECT_THAT(Execute<ToAll>(server), ElementsAre(here, byServer, byServer));
    EXPECT_THAT(Execute<ToServer>(ann), ElementsAre(byAnn, none, none));
    EXPECT_THAT(Execute<ToServer>(server), ElementsAre(here, none, none));
    // The server accepts no such call from a client, so it doesn't pass it on to Bob either. Only
    // Ann's local run is left.
    EXPECT_THAT(Execute<FromServer>(ann), ElementsAre(none, here, none));
    EXPECT_THAT(Execute<FromServer>(server), ElementsAre(none, byServer, byServer));
}

TEST_F(SyncRPCTest, FiltersAndValidityLimitCalls) {
    const Callers none, here{Here}, byAnn{1}, byServer{0};
    EXPECT_THAT(Execute<ToAll>(ann, SyncRPC::None, SyncFilter::ServerOnly()), ElementsAre(byAnn, here, none));
    // Peer 2 is Bob.
    EXPECT_THAT(Execute<FromServer>(server, SyncRPC::None, SyncFilter{.includePeers = {2}}),
                ElementsAre(none, none, byServer));
    EXPECT_THAT(Execute<ToAll>(ann, SyncRPC::DoNotExecuteLocally, {}, false), ElementsAre(none, none, none));
}

TEST_F(SyncRPCTest, NobodyCanCallAsSomeoneElse) {
    ann.In([&](SyncManager& manager) {
        SyncPacket_RPC packet;
        packet.peerId = 2;
        // The payload is just the validity flag, the one value that OnSerialize reads.
        packet.data = "\x01";
        auto& kinds = SyncRPC::GetSupportedRPCs();
        // A packet names the kind of its call by the position in the list of registered kinds, so
        // the test looks it up.
        packet.index =
            uint8_t(std::ranges::find(kinds, std::type_index(typeid(ToAll)), &SyncRPC::Kind::type) - kinds.begin());
        manager.Transmit(packet, true);
    });
    AwaitCalls(ann);
    // The packet claims to come from Bob, but the receivers must see the id of the connection that
    // brought it, which is 1.
    EXPECT_THAT(callers.Get(server.world), ElementsAre(1));
    EXPECT_THAT(callers.Get(bob.world), ElementsAre(1));
}
