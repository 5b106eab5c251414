/*
 * Times the path of a state message through the router, first over a transport that hands each
 * datagram straight back, then between one server and six clients that connect over the loopback
 * address. Both benchmarks build their network entities in the same way and keep their route
 * subscriptions alive while they measure. The second one waits until all clients are connected
 * before it counts anything, and a round ends only when all the handler calls it expects have
 * happened.
 */
#include "match/net/Router.h"

#include <array>

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "match/net/Client.h"
#include "match/net/Server.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

struct State {
    Engine::Quaternion rotation;
    Engine::Vector3 position, velocity, targetPosition;
    bool shooting = true;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(rotation, position, velocity, targetPosition, shooting); }
};

class Loopback : public Transport {
public:
    // Passes the bytes on within the call, as if the peer had sent them, and ignores the kind of
    // delivery. That is why SendAndHandle never runs a frame.
    void Send(std::string_view data, Engine::Delivery) override { OnReceived(peer, data); }

private:
    Engine::ReliablePeerPtr peer = std::make_shared<Engine::ReliablePeer>();
};
// Registers the type during static initialization, before a benchmark asks for it by the name
// "Loopback".
const Engine::RegisterComponents<Loopback> registered;

/// Returns an entity with a router on a transport of the given type.
Engine::Entity& MakeNetwork(Engine::World& world, const char* transport) {
    return Engine::MakeEntity({{"components", {{{"type", transport}}, {{"type", "Router"}, {"transport", ""}}}}},
                              world.GetScenes().Active(), nullptr, "benchmark");
}

/// Measures one message without a network: encoding the datagram, finding its handler and decoding the call.
void SendAndHandle(benchmark::State& state) {
    Engine::World world;
    Router& router = *MakeNetwork(world, "Loopback").Get<Router>();
    Engine::Subscriptions routes;
    // Six routes are registered although only jet#3 gets messages, so that finding the handler
    // includes choosing among several names.
    for (int jet = 0; jet < 6; ++jet) {
        routes +=
            router.RegisterRoute<State>(fmt::format("jet#{}/sync", jet), [](const Peer&, int, const State& received) {
                float x = received.position.x;
                benchmark::DoNotOptimize(x);
            });
    }
    Run(state, [&] { router.SendSnapshot("jet#3/sync", State()); });
}
BENCHMARK(SendAndHandle);

/// Measures a match server with six players in one process. In each round it sends states to everyone and receives
/// input.
void ServerWithSixPlayers(benchmark::State& state) {
    constexpr int Burst = 12;
    Engine::World world;
    Engine::Entity& network = MakeNetwork(world, "Server");
    Server& server = *network.Get<Server>();
    Router& router = *network.Get<Router>();
    // Port 0 lets the system pick a free port. The clients below get the real one from
    // server.Port(), so the server must be initialized before them.
    server.SetPort(0);
    server.Initialize(Engine::ThreadPriority::Normal, 6);
    int64_t atServer = 0, atPlayers = 0;
    Engine::Subscriptions routes;
    routes += router.RegisterRoute<State>("input#0/sync", [&](const Peer&, int, const State&) { ++atServer; });

    std::array<Router*, 6> players;
    std::vector<Client*> clients;
    std::vector<Engine::Task<Peer>> connections;
    for (Router*& player : players) {
        Engine::Entity& phone = MakeNetwork(world, "Client");
        Client& client = *phone.Get<Client>();
        player = phone.Get<Router>();
        clients.push_back(&client);
        routes += player->RegisterRoute<State>("jet#0/sync", [&](const Peer&, int, const State&) { ++atPlayers; });
        client.Initialize(0, Engine::ThreadPriority::Normal);
        connections.push_back(client.Connect("127.0.0.1", server.Port()));
    }
    while (!std::ranges::all_of(connections, &Engine::Task<Peer>::Done)) world.RunFrame(0.001);

    // Sums both directions as the clients see them. The value taken before the loop is subtracted
    // at the end, which leaves out the packets of connecting.
    auto datagrams = [&] {
        uint64_t sum = 0;
        for (Client* client : clients) sum += client->Statistics()->packetsSent + client->Statistics()->packetsReceived;
        return double(sum);
    };
    const double before = datagrams();

    int64_t expected = 0;
    for (auto _ : state) {
        // One round adds 12 * 6 = 72 calls on each side: 12 events from the server reach six
        // players, and six players send 12 inputs each. The total grows from round to round
        // because the counters are never reset.
        expected += Burst * 6;
        for (int i = 0; i < Burst; ++i) {
            router.SendEvent("jet#0/sync", State());
            for (Router* player : players) player->SendEvent("input#0/sync", State());
        }
        while (atServer < expected || atPlayers < expected) world.RunFrame(0.001);
    }
    state.counters["calls"] = benchmark::Counter(double(atServer + atPlayers), benchmark::Counter::kIsRate);
    state.counters["datagrams"] = benchmark::Counter(datagrams() - before, benchmark::Counter::kIsRate);
}
// Real time includes the waiting for messages, which the CPU time of this thread would leave out.
// The two rates are based on it too.
BENCHMARK(ServerWithSixPlayers)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
