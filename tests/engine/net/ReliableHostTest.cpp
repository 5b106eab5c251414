/*
 * Tests ReliableHost with real sockets on loopback, from connecting and the four deliveries to
 * timeouts, bad links and floods. A Side joins a host to handlers that write down its events, and
 * Eventually polls the sides it is given until a condition holds. Leaving a side out is how a test
 * plays a busy owner, since the hosts go on exchanging datagrams without Poll. Many tests start
 * from the connection that Join makes.
 */
#include "engine/net/ReliableHost.h"

#include <map>
#include <thread>

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <netdb.h>

#include "engine/net/DatagramKey.h"
#include "engine/net/DatagramSignature.h"
#include "support/Await.h"

using namespace Engine;
using testing::ElementsAre;
using testing::ElementsAreArray;

constexpr std::chrono::milliseconds SlowLookup(300);

/// Takes the place of the system's function in this program. Finds slow.example late, as if an answer of the name
/// server had got lost.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found) {
    // RTLD_NEXT skips this program's own definition, which would otherwise call itself. The static
    // keeps the result, so the search happens once.
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(::dlsym(RTLD_NEXT, "getaddrinfo"));
    // A lookup may pass no host, and a string_view can't be made from null, so that is tested
    // first.
    if (!host || std::string_view(host) != "slow.example") return system(host, service, hints, found);
    std::this_thread::sleep_for(SlowLookup);
    return system("127.0.0.1", service, hints, found);
}

namespace {

/// A host that records its events.
struct Side {
    // The handlers hold this, so a Side must stay where it was made.
    explicit Side(ReliableHostOptions options = {}) : host(std::make_unique<ReliableHost>(listener, options)) {
        subscriptions += listener.OnConnectionRequest.Subscribe([this](ConnectionRequest& request) {
            // An empty key is logged as "request " with the space at its end.
            log.push_back("request " + request.Key());
            if (accepts) {
                request.Accept();
            } else {
                request.Reject("go away");
            }
        });
        subscriptions += listener.OnPeerConnected.Subscribe([this](const ReliablePeerPtr& peer) {
            log.push_back("connected");
            peers.push_back(peer);
        });
        subscriptions +=
            listener.OnPeerDisconnected.Subscribe([this](const ReliablePeerPtr&, const DisconnectInfo& info) {
                log.push_back("disconnected");
                // Each disconnect overwrites the one before, so end tells about the latest.
                end = info;
            });
        subscriptions += listener.OnReceived.Subscribe(
            [this](const ReliablePeerPtr&, std::string_view bytes) { received.emplace_back(bytes); });
    }
    bool Logged(const std::string& line) const { return std::count(log.begin(), log.end(), line) > 0; }

    // The listener comes before the host, so it is there first and outlives it.
    ReliableListener listener;
    Subscriptions subscriptions;
    bool accepts = true;
    std::vector<std::string> log, received;
    std::vector<ReliablePeerPtr> peers;
    DisconnectInfo end;
    // A pointer lets a test destroy or replace the host while the listener and its handlers stay.
    std::unique_ptr<ReliableHost> host;
};

// Polls each side once before the condition is first asked. Sides that aren't listed get no Poll.
template <class Condition>
bool Eventually(std::initializer_list<Side*> sides, Condition condition) {
    const auto poll = [&] {
        for (Side* side : sides) side->host->Poll();
    };
    poll();
    return Support::StepUntil(poll, condition);
}

// Waits for both ends, as either may hear of the connection first. Nothing clears peers, so a
// second Join on the same server waits for the client's end alone.
ReliablePeerPtr Join(Side& server, Side& client, std::string_view key = {}) {
    ReliablePeerPtr peer = client.host->Connect("127.0.0.1", server.host->Port(), key);
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return peer->Connected() && !server.peers.empty(); }));
    return peer;
}

std::vector<std::string> Numbers(int count) {
    std::vector<std::string> numbers;
    for (int i = 0; i < count; ++i) numbers.push_back(std::to_string(i));
    return numbers;
}

TEST(ReliableHost, ConnectsWithAKeyAndExchangesMessages) {
    Side server, client;
    ReliablePeerPtr toServer = Join(server, client, "secret");
    EXPECT_THAT(server.log, ElementsAre("request secret", "connected"));
    EXPECT_THAT(client.log, ElementsAre("connected"));
    // The same address gives the same peer instead of a second connection.
    EXPECT_EQ(client.host->Connect("127.0.0.1", server.host->Port()), toServer);
    EXPECT_EQ(server.host->ConnectedPeers(), 1);
    EXPECT_NE(server.peers[0]->Id(), toServer->Id());

    std::vector<std::string> sent;
    for (Delivery delivery :
         {Delivery::ReliableOrdered, Delivery::ReliableUnordered, Delivery::Sequenced, Delivery::Unreliable}) {
        // The system drops datagrams if too many arrive at once, and only the reliable ones are repeated.
        const bool isReliable = delivery == Delivery::ReliableOrdered || delivery == Delivery::ReliableUnordered;
        sent.emplace_back(isReliable ? 100'000 : 20'000, 'x');
        toServer->Send("up", delivery);
        server.host->Send(sent.back(), delivery);
        EXPECT_TRUE(Eventually({&server, &client}, [&] {
            return server.received.size() == sent.size() && client.received.size() == sent.size();
        }));
    }
    EXPECT_THAT(server.received, ElementsAre("up", "up", "up", "up"));
    // EXPECT_TRUE keeps 240,000 bytes out of a failure's message.
    EXPECT_TRUE(client.received == sent);
    EXPECT_THROW(toServer->Send(std::string(300'000, 'x'), Delivery::ReliableOrdered), std::length_error);

    EXPECT_TRUE(Eventually({&server, &client}, [&] {
        // The four messages hold 240,000 bytes, twice 100,000 and twice 20,000, and headers take
        // the count above that.
        return toServer->RoundTrip() > 0 && client.host->GetStatistics().bytesReceived > 240'000;
    }));
    EXPECT_LT(toServer->RoundTrip(), 400);
}

/// The server listens on all addresses. The system answers from 127.0.0.1, whatever address a client has called.
TEST(ReliableHost, ConnectsToAServerThatAnswersFromAnotherAddress) {
    Side server, client;
    const ReliablePeerPtr toServer = client.host->Connect("127.0.0.2", server.host->Port());
    // Also stops on a disconnect, so the next line can show the failure without waiting for the
    // full time.
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return toServer->Connected() || client.Logged("disconnected"); }));
    ASSERT_THAT(client.log, ElementsAre("connected"));
    toServer->Send("up", Delivery::ReliableOrdered);
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return !server.received.empty(); }));
}

TEST(ReliableHost, ListensOnOneAddressEvenWithASimulatedDelay) {
    Side server({.address = "127.0.0.2", .conditions = {.delay = 10}}), client;
    const ReliablePeerPtr toServer = client.host->Connect("127.0.0.2", server.host->Port());
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return toServer->Connected() || client.Logged("disconnected"); }));
    EXPECT_THAT(client.log, ElementsAre("connected"));
}

TEST(ReliableHost, ListensOnAllAddressesIfItsOwnIsGone) {
    // This address is reserved for documentation, so no interface should have it and binding to it
    // fails.
    Side server({.address = "203.0.113.5"}), client;
    Join(server, client);
}

TEST(ReliableHost, IgnoresPeersWithoutTheRightKey) {
    World world;
    DatagramKey() = "of this match";
    Side server, player;
    // A host keeps the key it was made with: server and player share one, and this change reaches
    // the stranger alone.
    DatagramKey() = "guessed";
    Side stranger({.reconnectDelay = 20, .maxConnectAttempts = 5});
    Join(server, player);
    stranger.host->Connect("127.0.0.1", server.host->Port());
    EXPECT_TRUE(Eventually({&server, &stranger}, [&] { return stranger.Logged("disconnected"); }));
    // One request, from player; the stranger's didn't even reach the handler.
    EXPECT_THAT(server.log, ElementsAre("request ", "connected"));
}

TEST(ReliableHost, RejectsConnectionsWithAReason) {
    Side server, client;
    server.accepts = false;
    client.host->Connect("localhost", server.host->Port(), "wrong");
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return client.Logged("disconnected"); }));
    EXPECT_THAT(server.log, ElementsAre("request wrong"));
    EXPECT_THAT(client.log, ElementsAre("disconnected"));
    EXPECT_EQ(client.end.reason, DisconnectReason::ConnectionRejected);
    EXPECT_EQ(client.end.additionalData, "go away");
    EXPECT_EQ(server.host->ConnectedPeers(), 0);
}

TEST(ReliableHost, DeliversPendingMessagesBeforeADisconnect) {
    Side server, client;
    ReliablePeerPtr toServer = Join(server, client);
    for (auto& number : Numbers(500)) server.peers[0]->Send(number, Delivery::ReliableOrdered);
    server.peers[0]->Disconnect("match over");
    // The peer counts as disconnected at once, even though the 500 messages still have to arrive.
    EXPECT_FALSE(server.peers[0]->Connected());
    EXPECT_TRUE(
        Eventually({&server, &client}, [&] { return client.Logged("disconnected") && server.Logged("disconnected"); }));
    EXPECT_THAT(client.received, ElementsAreArray(Numbers(500)));
    EXPECT_EQ(client.end.reason, DisconnectReason::RemoteConnectionClose);
    EXPECT_EQ(client.end.additionalData, "match over");
    EXPECT_EQ(server.end.reason, DisconnectReason::DisconnectPeerCalled);

    int before = toServer->Id();
    toServer->Send("into the void", Delivery::ReliableOrdered);
    toServer = Join(server, client);
    // A new connection gets a higher Id, so the old one can't be taken for it.
    EXPECT_GT(toServer->Id(), before);
}

TEST(DatagramSignature, MatchesPublishedTestVectors) {
    // The two halves hold the key bytes 00 to 0F, low byte first.
    Detail::DatagramSignature nothing({0x0706050403020100, 0x0F0E0D0C0B0A0908});
    EXPECT_EQ(nothing.Finish(), 0x726FDB47DD0E0E31u);
    Detail::DatagramSignature inPieces({0x0706050403020100, 0x0F0E0D0C0B0A0908});
    // The length 3 is needed because the first byte is zero. SipHash works on blocks of 8 bytes,
    // and pieces of 3 and 12 bytes don't fit these, so Add has to carry a rest over to the next
    // call.
    for (const std::string& piece : {std::string("\0\1\2", 3), std::string("\3\4\5\6\7\x8\x9\xA\xB\xC\xD\xE")}) {
        inPieces.Add(piece.data(), piece.size());
    }
    EXPECT_EQ(inPieces.Finish(), 0xA129CA6149BE45E5u);
}

TEST(ReliableHost, DisconnectsSilentPeers) {
    Side nobody;
    // The port of a host that has stopped, so nothing should answer there.
    int deadPort = nobody.host->Port();
    nobody.host->Stop(false);
    Side client({.disconnectTimeout = 500, .pingInterval = 50, .reconnectDelay = 50, .maxConnectAttempts = 10});
    client.host->Connect("127.0.0.1", deadPort);
    EXPECT_TRUE(Eventually({&client}, [&] { return client.Logged("disconnected"); }));
    EXPECT_EQ(client.end.reason, DisconnectReason::ConnectionFailed);
    client.host->Connect("no-such-host.invalid", 1);
    // The log already holds a disconnect, so the reason is what tells the second one apart.
    EXPECT_TRUE(Eventually({&client}, [&] { return client.end.reason == DisconnectReason::UnknownHost; }));

    Side server, patient;
    Join(server, client);
    Join(server, patient);
    // Else the earlier disconnects would satisfy the wait below at once.
    client.log.clear();
    server.host->Stop(false);
    EXPECT_TRUE(Eventually({&client, &patient}, [&] { return client.Logged("disconnected"); }));
    EXPECT_EQ(client.end.reason, DisconnectReason::Timeout);
    // This side keeps the default timeout, so the silence that ends client doesn't end it yet.
    EXPECT_FALSE(patient.Logged("disconnected"));
}

TEST(ReliableHost, ASlowLookupTakesNoTimeFromConnecting) {
    Side client({.reconnectDelay = 50, .maxConnectAttempts = 4});
    const auto begin = std::chrono::steady_clock::now();
    client.host->Connect("slow.example", 1);
    EXPECT_TRUE(Eventually({&client}, [&] { return client.Logged("disconnected"); }));
    EXPECT_EQ(client.end.reason, DisconnectReason::ConnectionFailed);
    // The lookup takes 300 ms and the four attempts 50 ms each, so 500 ms is the least. If
    // attempts were counted during the lookup, the client would give up too early.
    EXPECT_GE(std::chrono::steady_clock::now() - begin, SlowLookup + std::chrono::milliseconds(4 * 50));
}

TEST(ReliableHost, NotifiesAPeerThatTimedOut) {
    Side server({.disconnectTimeout = 300, .pingInterval = 50}), client({.disconnectTimeout = 60'000});
    Join(server, client);
    server.host->SetConditions({.loss = 1});
    EXPECT_TRUE(
        Eventually({&server, &client}, [&] { return client.Logged("disconnected") && server.Logged("disconnected"); }));
    // The client's own limit is a minute, so a Timeout this early must come from the server's
    // notice.
    EXPECT_EQ(client.end.reason, DisconnectReason::Timeout);
    EXPECT_EQ(server.end.reason, DisconnectReason::Timeout);
}

TEST(ReliableHost, KeepsConnectionsWhileItsOwnerIsBusy) {
    ReliableHostOptions impatient{.disconnectTimeout = 600, .pingInterval = 50};
    Side server(impatient), client(impatient);
    ReliablePeerPtr toServer = Join(server, client);
    toServer->Send("early", Delivery::ReliableOrdered);
    // Twice the timeout passes without a Poll, so the hosts themselves have to keep the connection
    // alive.
    std::this_thread::sleep_for(std::chrono::milliseconds(1200));
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return server.received.size() == 1; }));
    EXPECT_TRUE(toServer->Connected());
    EXPECT_FALSE(server.Logged("disconnected"));
}

TEST(ReliableHost, StoppingDeliversPendingMessagesAndFreesThePort) {
    Side server, client;
    Join(server, client);
    int port = server.host->Port();
    server.host->Send("last words", Delivery::ReliableUnordered);
    server.host->Stop();
    EXPECT_TRUE(Eventually({&client}, [&] { return client.Logged("disconnected"); }));
    EXPECT_EQ(client.end.reason, DisconnectReason::RemoteConnectionClose);
    EXPECT_THAT(client.received, ElementsAre("last words"));
    EXPECT_EQ(server.host->ConnectedPeers(), 0);
    server.host = std::make_unique<ReliableHost>(server.listener, ReliableHostOptions{.port = port});
    // The new host holds the port now, so a second one must fail instead of sharing it.
    EXPECT_THROW(ReliableHost(server.listener, {.port = port}), std::system_error);
    Join(server, client);
}

TEST(ReliableHost, HandlersMayDestroyTheHost) {
    Side server, client;
    // The host goes away inside its own Poll, which therefore must not touch it after the handler
    // returns.
    auto destroy = server.listener.OnPeerConnected.Subscribe([&](const ReliablePeerPtr&) { server.host.reset(); });
    client.host->Connect("127.0.0.1", server.host->Port());
    while (server.host) server.host->Poll();
    EXPECT_TRUE(Eventually({&client}, [&] { return client.Logged("disconnected"); }));
}

TEST(ReliableHost, KeepsItsDeliveryGuaranteesOnABadLink) {
    LinkConditions bad{.loss = 0.2f, .delay = 10, .jitter = 10, .reordering = 0.2f, .seed = 7};
    Side server({.conditions = bad}), client({.conditions = bad});
    ReliablePeerPtr toServer = Join(server, client);
    constexpr int Count = 300;
    const std::map<char, Delivery> kinds = {{'o', Delivery::ReliableOrdered},
                                            {'u', Delivery::ReliableUnordered},
                                            {'s', Delivery::Sequenced},
                                            {'n', Delivery::Unreliable}};
    for (int i = 0; i < Count; ++i) {
        for (auto [letter, delivery] : kinds) toServer->Send(letter + std::to_string(i), delivery);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    auto arrived = [&](char letter) {
        std::vector<int> numbers;
        for (auto& message : server.received) {
            if (message[0] == letter) numbers.push_back(std::stoi(message.substr(1)));
        }
        return numbers;
    };
    // Waits for the reliable kinds alone, since the others may lose messages and needn't reach
    // 300.
    EXPECT_TRUE(
        Eventually({&server, &client}, [&] { return arrived('o').size() == Count && arrived('u').size() == Count; }));
    auto unique = [](std::vector<int> numbers) {
        std::ranges::sort(numbers);
        return std::ranges::adjacent_find(numbers) == numbers.end();
    };

    EXPECT_TRUE(std::ranges::is_sorted(arrived('o')) && unique(arrived('o')));
    // Messages out of order show that the link did mix them, so the ordered check above means
    // something.
    EXPECT_TRUE(!std::ranges::is_sorted(arrived('u')) && unique(arrived('u')));
    auto sequenced = arrived('s'), unreliable = arrived('n');
    EXPECT_TRUE(std::ranges::is_sorted(sequenced) && unique(sequenced));
    // Messages overtaken by a later one are missing as well as lost ones, so the bar is low: 30 of
    // 300.
    EXPECT_GT(sequenced.size(), size_t(Count / 10));
    EXPECT_TRUE(!std::ranges::is_sorted(unreliable) && unique(unreliable));
    EXPECT_GT(unreliable.size(), size_t(Count / 2));
    EXPECT_LT(unreliable.size(), size_t(Count));
    EXPECT_GT(toServer->RoundTrip(), 15);
}

TEST(ReliableHost, RepeatsAMessageOnlyOnceWhileASlowLinkAnswers) {
    const LinkConditions slow{.delay = 250};
    Side server({.conditions = slow}), client({.conditions = slow});
    ReliablePeerPtr toServer = Join(server, client);
    // Polls both sides for a while and returns the client's total of bytes sent so far.
    const auto later = [&](int milliseconds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        Eventually({&server, &client}, [&] { return std::chrono::steady_clock::now() >= end; });
        return client.host->GetStatistics().bytesSent;
    };
    // The first second gives the client time to measure the round trip, which takes half a second
    // or more, as both sides delay by 250 ms.
    const auto before = later(1000);
    for (int i = 0; i < 10; ++i) {
        toServer->Send(std::string(1000, 'x'), Delivery::ReliableOrdered);
        later(50);
    }
    const auto sent = later(600) - before;
    // Ten messages of 1000 bytes with one repeat each make 20,000 bytes plus headers, which leaves
    // room under the limit.
    EXPECT_LT(sent, 30'000u);  // three copies
    EXPECT_EQ(server.received.size(), 10u);
}

TEST(ReliableHost, DropsLongMessagesThatNeverBecomeComplete) {
    Side server({.maxQueuedBytes = 100'000, .conditions = {.loss = 0.3f}}), client;
    ReliablePeerPtr toServer = Join(server, client);
    auto send = [&](int count) {
        server.received.clear();
        for (int i = 0; i < count; ++i) {
            // Each needs three datagrams or more, so with 30% loss about a third at most become
            // complete (0.7 * 0.7 * 0.7 = 0.34), or some 68 of 200.
            toServer->Send(std::string(3000, 'x'), Delivery(2 + i % 2));
            std::this_thread::sleep_for(std::chrono::microseconds(500));
            server.host->Poll();
        }
        return server.received.size();
    };
    // These 3,000,000 bytes are 30 times the queue's limit, so fragments of incomplete messages
    // must make room or later messages would find none.
    send(1000);
    // On a busy machine some messages arrive late.
    size_t arrived = 0;
    for (int round = 0; round < 3 && arrived <= 20; ++round) arrived += send(200);
    EXPECT_GT(arrived, 20u);
}

TEST(ReliableHost, DropsAPeerThatFloodsABusyOwner) {
    Side server({.maxQueuedBytes = 20'000}), client;
    ReliablePeerPtr toServer = Join(server, client);
    // Sends messages while the owner of the server doesn't poll, until more than this number of bytes has arrived.
    const auto flood = [&](Delivery delivery, uint64_t bytes) {
        const uint64_t before = server.host->GetStatistics().bytesReceived;
        for (int i = 0; i < 100; ++i) toServer->Send(std::string(1000, 'x'), delivery);
        EXPECT_TRUE(
            Support::StepUntil([] {}, [&] { return server.host->GetStatistics().bytesReceived > before + bytes; }));
    };
    flood(Delivery::Unreliable, 100'000);
    EXPECT_TRUE(Eventually({&server}, [&] { return !server.received.empty(); }));
    // The queue takes 20,000 bytes, so fewer than 20 messages of 1000 bytes fit with their
    // overhead. The rest is dropped and the peer stays.
    EXPECT_LT(server.received.size(), 20u);
    EXPECT_FALSE(server.Logged("disconnected"));

    // A reliable message can't be dropped in silence, so here the peer has to go.
    flood(Delivery::ReliableOrdered, 20'000);
    EXPECT_TRUE(Eventually({&server, &client}, [&] { return server.Logged("disconnected"); }));
    // The messages of the first flood, under 20, are still in received, and under 20 more may join
    // them.
    EXPECT_LT(server.received.size(), 40u);
}

}  // namespace
