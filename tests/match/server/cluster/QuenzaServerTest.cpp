/*
 * Runs the room's QuenzaServer against a real message bus and a real etcd, with metagame servers
 * played by MetagamePeer. Peers register in etcd, the room finds them there, and its calls reach
 * them over the bus. The fixture's helpers turn each call into a text, empty on success, so that
 * tests can wait for an outcome. Two clocks matter: time in a world advances only by the frames
 * that a test runs, while the servers work in real time. Some tests leave the room out and drive
 * ServiceDiscovery or MessageBus directly.
 */
#include "match/server/cluster/QuenzaServer.h"

#include <gmock/gmock.h>

#include "engine/base/Crypto.h"
#include "engine/net/WebRequest.h"
#include "libs/logging/EngineLogger.h"
#include "match/server/cluster/MessageBus.h"
#include "match/server/cluster/ServiceDiscovery.h"
#include "match/server/settings/Environment.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/consume_energy.pb.h"
#include "protocol/account_match/get_match_info.pb.h"
#include "support/Await.h"
#include "support/LogLines.h"
#include "support/MetagamePeer.h"

using namespace Stratolance::Match;
using Support::MetagamePeer;

/// Belongs to the address sanitizer, so it is null in builds without that. GCC has no header that declares it.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

namespace {

struct QuenzaServerTest : testing::Test {
    // Declared before the world, so the servers outlive the components that are connected to them.
    Support::ClusterServers servers;
    Engine::World world;
    Support::LogLines& log = Support::LogLines::Of(world);
    QuenzaServer* room = nullptr;

    // The addresses have to be in the environment before StartRoom adds the QuenzaServer.
    QuenzaServerTest() {
        Stratolance::Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
        Environment::Current().natsUrl = servers.NatsUrl();
        Environment::Current().etcdUrl = servers.EtcdUrl();
    }
    /// Adds a metagame server that consumes the energy of any players.
    MetagamePeer& AddPeer(const std::string& id, const std::string& metadata = R"({"stack": "default", "more": 1})") {
        auto& peer = Engine::Entity::Create(id).Add<MetagamePeer>();
        peer.Answer<protos::ConsumeEnergyArgs>("consumeEnergy", [](const auto& args) {
            // This gives tests an error that comes from the peer itself. ConsumeEnergy("")
            // triggers it by sending no player.
            if (args.player_ids_size() == 0) throw std::runtime_error("Nobody to charge");
            return protos::Response();
        });
        Support::Await(world, peer.Join(servers, id, metadata));
        return peer;
    }
    /// Registers a metagame server that crashed a moment ago, so its registration hasn't expired yet.
    void RegisterCrashed() {
        // The metadata is a JSON text inside a JSON text, hence the escaped quotes. Etcd's JSON
        // interface takes keys and values in Base64. The request names no lease, so etcd doesn't
        // remove the entry by itself.
        const Engine::Json crashed{
            {"key", Engine::Base64("stratolance/servers/metagame/crashed")},
            {"value", Engine::Base64(R"({"id": "crashed", "metadata": "{\"stack\": \"default\"}"})")}};
        Engine::WebRequest put{
            .url = servers.EtcdUrl() + "/v3/kv/put", .method = "POST", .body = Engine::JsonText(crashed)};
        // A failed ASSERT returns only from this helper. The calling test goes on.
        ASSERT_TRUE(Support::Await(world, put.Send()).Ok());
    }
    void StartRoom() {
        room = &Engine::Entity::Create("Room").Add<QuenzaServer>();
        world.RunFrame(0);
        Support::Await(world, room->Joining());
    }
    /// Consumes energy for the player. Returns the error, or an empty text on success.
    std::string ConsumeEnergy(const std::string& playerId = "Ann", double frame = 0.001) {
        protos::ConsumeEnergyArgs args;
        if (!playerId.empty()) args.add_player_ids(playerId);
        auto call = room->Rpc<protos::Response>("matchRemote", "consumeEnergy", args);
        while (!call.Done()) {
            // The frame moves the world's time, on which the call's timeout depends, and the sleep
            // gives the servers real time to answer. With frames of 0.05 seconds, a timeout of
            // about 5 seconds takes about 100 frames, so little more than a tenth of a second is
            // spent sleeping.
            world.RunFrame(frame);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        try {
            // Result throws the call's error, which becomes the returned text.
            call.Result();
            return {};
        } catch (const std::exception& error) {
            return error.what();
        }
    }
    /// Repeats the call until it has this result. The world's time passes quickly, so that unanswered calls time out
    /// soon.
    void WaitFor(const std::string& outcome, Support::Place place = Support::Place::current()) {
        Support::RunUntil(world, [&] { return ConsumeEnergy("Ann", 0.05) == outcome; }, place);
    }
};

TEST_F(QuenzaServerTest, CallsMetagameServersOfItsOwnStack) {
    // Neither peer may be called: one names another stack and the other has metadata that can't be
    // parsed. Both are registered before the room starts, so it meets them in its first listing.
    MetagamePeer& other = AddPeer("other", R"({"stack": "staging"})");
    MetagamePeer& unreadable = AddPeer("unreadable", "no JSON");
    StartRoom();
    EXPECT_EQ(ConsumeEnergy(), "No metagame servers available");
    MetagamePeer& first = AddPeer("first");
    WaitFor("");
    AddPeer("first");  // The first server registers again, as after a restart.
    MetagamePeer& second = AddPeer("second");
    // The room has to learn of the second server and then share calls with it. Success is required
    // in the same step, so the repeated registration of "first" must not break calls either.
    Support::RunUntil(world, [&] { return ConsumeEnergy().empty() && second.calls.size() > 1; });
    EXPECT_FALSE(first.calls.empty());
    EXPECT_TRUE(other.calls.empty() && unreadable.calls.empty());
}

TEST_F(QuenzaServerTest, ReturnsLargeAnswersAndErrors) {
    MetagamePeer& peer = AddPeer("metagame-1");
    peer.Answer<protos::GetMatchInfoArgs>("getMatchInfo", [](const auto& args) {
        protos::GetMatchInfoResponse reply;
        reply.mutable_match_info()->set_environment_key(args.match_id() + "'s map");
        // That is 7,340,032 bytes, while NATS by default accepts messages of up to 1 MB. The
        // answer has to arrive whole all the same.
        reply.set_config(std::string(7 << 20, '{'));
        return reply;
    });
    StartRoom();
    protos::GetMatchInfoArgs args;
    args.set_match_id("m1");
    auto reply = Support::Await(world, room->Rpc<protos::GetMatchInfoResponse>("matchRemote", "getMatchInfo", args));
    EXPECT_EQ(reply.match_info().environment_key(), "m1's map");
    EXPECT_EQ(reply.config().size(), 7u << 20);

    EXPECT_EQ(ConsumeEnergy(""), "Nobody to charge");
    // The peer has no answer for this method, and the caller must get an error instead of waiting
    // forever.
    auto unknown = room->Rpc<protos::Response>("matchRemote", "sing", args);
    EXPECT_THROW(Support::Await(world, unknown), std::runtime_error);
    peer.KeepSilent("consumeEnergy");
    protos::ConsumeEnergyArgs energy;
    const auto silent = room->Rpc<protos::Response>("matchRemote", "consumeEnergy", energy);
    // The timeout is measured in the world's time: after 4 seconds the call is still open, and
    // after 5.1 seconds it must have failed.
    world.RunFrame(4);
    EXPECT_FALSE(silent.Done());
    world.RunFrame(1.1);
    EXPECT_THROW(Support::Await(world, silent), std::runtime_error);
}

TEST_F(QuenzaServerTest, RemovesServersThatLeaveOrStopAnswering) {
    MetagamePeer& leaving = AddPeer("leaving");
    StartRoom();
    EXPECT_EQ(ConsumeEnergy(), "");
    leaving.Owner().Destroy();
    WaitFor("No metagame servers available");

    Engine::World crashing;  // This world is the current one until the end of the block.
    MetagamePeer& crashed = Engine::Entity::Create("Crashing").Add<MetagamePeer>();
    // A short registration, so that the test doesn't wait long for it to expire.
    crashed.registrationSeconds = 2;
    Support::Await(crashing, crashed.Join(servers));
    // From here on only the room's world gets frames. The peer in the other world stays registered
    // but can neither answer nor renew its registration, just like a crashed process.
    Engine::World::Use roomAgain(world);
    // The order matters: calls first time out while the server is still listed, and later there is
    // no server left to call.
    WaitFor("The server did not answer in time");
    WaitFor("No metagame servers available");
}

TEST_F(QuenzaServerTest, CallsAnotherServerIfOneIsGone) {
    MetagamePeer& alive = AddPeer("alive");
    RegisterCrashed();
    StartRoom();
    // Both servers are listed, but nobody listens for the crashed one. Twenty successes in a row
    // show that a call that meets it is passed on to the other.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(ConsumeEnergy(), "");
    EXPECT_TRUE(room->CanCall());

    alive.Owner().Destroy();
    WaitFor("No metagame servers available");
    EXPECT_FALSE(room->CanCall());
    // A server returns under the id that the room has found to be gone, and must become callable
    // again.
    AddPeer("crashed");
    Support::RunUntil(world, [&] { return room->CanCall(); });
    EXPECT_EQ(ConsumeEnergy(), "");
}

TEST_F(QuenzaServerTest, AServerThatIsBackIsCalledOnceItAnswers) {
    RegisterCrashed();
    StartRoom();
    EXPECT_EQ(ConsumeEnergy(), "No metagame servers available");
    NQuenza::MessageBus bus({.endpoint = servers.NatsUrl()});
    int pings = 0;
    // Its task never completes, so a request that gets it stays unanswered.
    const Engine::TaskSource<std::string> never;
    bus.Serve("servers.metagame.crashed", [&](const std::string&, const std::string&) {
        Engine::TaskSource<std::string> pong;
        pong.Complete("");
        // The first ping makes pings 1 and gets no answer. The second makes it 2 and is answered,
        // so the room has to ask again after a silent ping.
        return ++pings < 2 ? never.GetTask() : pong.GetTask();
    });
    const auto step = [&] {
        // This bus belongs to the test and not to the world, so frames alone would not serve its
        // requests.
        bus.Poll();
        world.RunFrame(0.05);
    };
    ASSERT_TRUE(Support::StepUntil(step, [&] { return room->CanCall(); }));
    EXPECT_EQ(pings, 2);
}

TEST_F(QuenzaServerTest, RequestsToEtcdLeaveNoMemoryBehind) {
    // The weak symbol's address is null without the sanitizer, and calling it would crash.
    if (!__sanitizer_get_current_allocated_bytes) GTEST_SKIP() << "only the address sanitizer counts the memory";
    StartRoom();
    servers.etcd.Stop();
    const auto retry = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            world.RunFrame(0.5);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return __sanitizer_get_current_allocated_bytes();
    };
    // The first 200 frames let buffers and caches reach their usual size. The next 1000 may add
    // less than 100,000 bytes, so even a loss of 100 bytes per frame would fail the test. The two
    // initializers run from left to right.
    const size_t before = retry(200), after = retry(1000);
    EXPECT_LT(after, before + 100'000);
}

TEST_F(QuenzaServerTest, LeavesTheClusterWithoutWaitingForEtcd) {
    auto discovery = std::make_shared<NQuenza::ServiceDiscovery>(
        NQuenza::SDConfig{.endpoints = servers.EtcdUrl(), .serverTypeFiltersStr = R"(["metagame"])"},
        NQuenza::Server{.id = "room", .type = "game"}, [](auto&&...) {}, [](auto&&...) {});
    Support::Await(world, discovery->Join());
    for (int i = 0; i < 100; ++i) {  // until it waits for news about servers
        world.RunFrame(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    discovery->Leave();
    // The test gives up its own reference here, so the object lives on only as long as its
    // unfinished work holds it. The weak pointer shows when that ends.
    const std::weak_ptr<NQuenza::ServiceDiscovery> left = std::exchange(discovery, nullptr);
    const auto begin = std::chrono::steady_clock::now();
    Support::RunUntil(world, [&] { return left.expired(); });
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(20));
}

TEST_F(QuenzaServerTest, DoesNotWaitWhileTheMessageBusIsDown) {
    // A new connection attempt would last longer than this test.
    NQuenza::MessageBus bus({.endpoint = servers.NatsUrl(),
                             .connectionTimeoutMs = 30'000,
                             .requestTimeoutMs = 500,
                             .pingIntervalInMs = 20});
    // Nobody serves this subject, so a call can't succeed even over a working connection.
    const auto ask = [&] { return bus.Call("servers.metagame.nobody", "ping", {}); };
    const auto poll = [&] {
        bus.Poll();
        world.RunFrame(0.01);
    };
    servers.nats.FallSilent();
    // The first call is sent before the bus notices the silence, the second one after the
    // connection counts as lost. Neither may wait for the reconnection, whose timeout of 30
    // seconds exceeds the limit of 20 below.
    std::vector<Engine::Task<std::string>> calls{ask()};
    ASSERT_TRUE(Support::StepUntil(poll, [&] { return !bus.Connected(); }));
    const auto begin = std::chrono::steady_clock::now();
    calls.push_back(ask());
    ASSERT_TRUE(Support::StepUntil(poll, [&] { return calls[0].Done() && calls[1].Done(); }));
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(20));

    servers.nats.SpeakAgain();
    ASSERT_TRUE(Support::StepUntil(poll, [&] { return bus.Connected(); }));
    const auto call = ask();
    ASSERT_TRUE(Support::StepUntil(poll, [&] { return call.Done(); }));
    // Over a restored connection the bus can tell that nobody listens, which is a different error
    // from a timeout.
    EXPECT_THROW(call.Result(), NQuenza::ServerGone);
}

TEST_F(QuenzaServerTest, RecoversAfterBothServersWereDown) {
    AddPeer("metagame-1");
    StartRoom();
    EXPECT_EQ(ConsumeEnergy(), "");
    servers.nats.Stop();
    servers.etcd.Stop();
    // The room keeps waiting for its connection. The metagame server's connection gives up soon and is created again.
    WaitFor("There is no connection to the message bus");
    EXPECT_FALSE(room->CanCall());
    // Neither the room nor the peer is created again, so both have to reconnect and the peer has
    // to register anew by themselves.
    servers.etcd.Start();
    servers.nats.Start();
    WaitFor("");
}

}  // namespace
