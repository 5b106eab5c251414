/*
 * Checks how calls are packed into datagrams, sent over a fake transport and handed back to
 * registered handlers. Outgoing datagrams pile up in the transport's list, and Receive feeds bytes
 * to the router as if the connection had delivered them. Counting handlers note a call as
 * value@tick, so order, ticks and losses can be read from one list. A call takes its tick from the
 * shared NetTime when it is made, not when it is sent.
 */
#include <gmock/gmock.h>

#include "libs/logging/EngineLogger.h"
#include "libs/logging/Logger.h"
#include "match/net/FakeTransport.h"
#include "support/LogLines.h"

using namespace Stratolance::Match;
using testing::ElementsAre;

namespace {
struct RouterTest : testing::Test {
    Engine::World world;
    FakeNetwork network{world};
    FakeTransport& transport = network.transport;
    Router& router = network.router;
    std::vector<std::string> calls;
    // Declared last and so destroyed first: the handlers use the members above, which must outlive
    // their registration.
    Engine::Subscriptions routes;

    void Receive(std::string_view datagram) { transport.Receive(datagram); }
    void RegisterCounting(const char* route) {
        routes += router.RegisterRoute<Int>(route, [this](const Peer& peer, int tick, const Int& value) {
            EXPECT_EQ(peer, Peer(transport.connection));
            calls.push_back(fmt::format("{}@{}", value.value, tick));
        });
    }
};
}  // namespace

// The route stands first, behind its length (0E is 14 for the second one), and the tick follows
// low byte first: 120 is 78, 3000 is B8 0B. The s suffix matters, since a plain literal would end
// at its first zero byte. Snapshots may get lost, events may not.
TEST_F(RouterTest, WritesDatagramsInTheExpectedFormat) {
    NetTime::Now().tick = 120;
    router.SendSnapshot("ping", Long(300));
    NetTime::Now().tick = 3000;
    router.SendEvent("jet#2/useFlare");
    using namespace std::string_literals;
    EXPECT_THAT(
        transport.sent,
        ElementsAre(std::pair("\x04ping\x01\0\0\0\x78\0\0\0\x08\x2C\x01\0\0\0\0\0\0"s, Engine::Delivery::Unreliable),
                    std::pair("\x0Ejet#2/useFlare\x01\0\0\0\xB8\x0B\0\0\0"s, Engine::Delivery::ReliableUnordered)));
}

TEST_F(RouterTest, QueuedCallsKeepTheirTicks) {
    std::vector<Rpc> queue;
    // An empty queue sends nothing, so the three calls below travel in the only datagram.
    router.Send("input#0/sync", queue);
    for (int tick = 1; tick <= 3; ++tick) {
        NetTime::Now().tick = tick;
        queue.emplace_back(Int(tick * 10));
    }
    router.Send("input#0/sync", queue);
    ASSERT_EQ(transport.sent.size(), 1u);
    RegisterCounting("input#0/sync");
    Receive(transport.sent[0].first);
    EXPECT_THAT(calls, ElementsAre("10@1", "20@2", "30@3"));
}

TEST_F(RouterTest, RoutesMatchExactlyAndCanBeReplaced) {
    Harrowen::Logging::Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    Support::LogLines& lines = Support::LogLines::Of(world);
    std::string ready(Datagram::Of("ready", Int(1)));
    std::string other(Datagram::Of("Ready", Int(2)));
    RegisterCounting("ready");
    Receive(other);
    Receive(ready);
    // A second handler for a route takes over and logs an error. It asks for no value, yet still
    // accepts a datagram that carries one.
    Engine::Subscription second =
        router.RegisterRoute("ready", [&](const Peer&, int tick) { calls.push_back(fmt::format("plain@{}", tick)); });
    EXPECT_THAT(lines.Take(), ElementsAre(testing::HasSubstr("error: <Router> Two listen to ready")));
    routes.Clear();  // Removing the first handler doesn't affect the second one.
    Receive(ready);
    second.Reset();
    Receive(ready);
    EXPECT_THAT(calls, ElementsAre("1@0", "plain@0"));
}

TEST_F(RouterTest, AHandlerThatRemovesItsRouteStillGetsTheWholeDatagram) {
    std::vector<Rpc> queue(3, Rpc(Int(7)));
    std::string datagram(Datagram::Of("once", queue));
    Engine::Subscription once;
    once = router.RegisterRoute("once", [&](const Peer&, int) {
        // The handler goes on to use its captures after this, so the router must keep it alive
        // until it returns. The remaining two calls of the datagram still arrive, but the next
        // datagram finds no route: 3 calls, not 6.
        once.Reset();
        calls.push_back("call");
    });
    Receive(datagram);
    Receive(datagram);
    EXPECT_EQ(calls.size(), 3u);
}

TEST_F(RouterTest, InvalidCallsDoNotAffectOthers) {
    RegisterCounting("value");
    std::vector<Rpc> queue{Rpc(Int(1)), Rpc(Int(2))};
    const std::string good(Datagram::Of("value", queue));
    Receive(good.substr(0, good.size() - 1));  // The truncated call is lost, but not the one before it.
    Receive(Datagram::Of("value"));            // The payload is missing.
    Rpc large;
    large.payload.assign(16001, 'x');
    // The oversized call sits between two good ones. The one before it runs and the one after it
    // is lost, so this datagram adds a single 1@0.
    queue.insert(queue.begin() + 1, large);
    Receive(Datagram::Of("value", queue));
    Receive(good);
    EXPECT_THAT(calls, ElementsAre("1@0", "1@0", "1@0", "2@0"));
}

TEST_F(RouterTest, ReportsLostConnections) {
    std::vector<Peer> lost;
    auto subscription = router.OnPeerDisconnected.Subscribe(
        [&](const Peer& peer, const Engine::DisconnectInfo&) { lost.push_back(peer); });
    transport.OnPeerDisconnected(transport.connection, {});
    // A disabled router no longer passes on disconnects, so the second one leaves the list at one
    // peer.
    router.SetEnabled(false);
    transport.OnPeerDisconnected(transport.connection, {});
    EXPECT_THAT(lost, ElementsAre(Peer(transport.connection)));
}
