/*
 * Measures a reliable UDP host with real sockets on the loopback address. Match connects six
 * clients to one server in its constructor, so a benchmark starts with finished connections.
 * Messages are delivered through the listeners' events while the hosts are polled, and the
 * handlers count them. FullDatagrams waits until both directions have arrived in full, whereas
 * Tick times only the server's side of a tick with unreliable messages.
 */
#include "engine/net/ReliableHost.h"

#include <thread>

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

/// One server and six connected clients in one process.
struct Match {
    // The handler captures this, so a client must not be moved or copied once it exists. The
    // listener is declared first because both the host and the subscription use it.
    struct Client {
        ReliableListener listener;
        std::unique_ptr<ReliableHost> host;
        int received = 0;
        Subscription counting =
            listener.OnReceived.Subscribe([this](const ReliablePeerPtr&, std::string_view) { ++received; });
    };

    Match() {
        // Must be subscribed before the first poll, since a connection request is accepted only by
        // this handler.
        accepting = listener.OnConnectionRequest.Subscribe([](ConnectionRequest& request) { request.Accept(); });
        counting = listener.OnReceived.Subscribe([this](const ReliablePeerPtr&, std::string_view) { ++received; });
        // Connect only starts the connection. All hosts are then polled in turn until each client
        // reports a peer.
        for (Client& client : clients) {
            client.host = std::make_unique<ReliableHost>(client.listener);
            client.host->Connect("127.0.0.1", server.Port());
        }
        while (std::ranges::any_of(clients, [](Client& client) { return client.host->ConnectedPeers() == 0; })) Poll();
    }
    void Poll() {
        server.Poll();
        for (Client& client : clients) client.host->Poll();
    }

    ReliableListener listener;
    Subscription accepting, counting;
    ReliableHost server{listener};
    std::array<Client, 6> clients;
    int received = 0;
};

/// Measures messages that fill a datagram each, sent to and received from six peers.
void FullDatagrams(benchmark::State& state) {
    const int burst = int(state.range(0));
    Match match;
    std::string message(1000, 'x');
    int expected = 0;
    auto before = match.server.GetStatistics();
    for (auto _ : state) {
        // The received counters are not reset between passes, so the expected number is a running
        // total as well.
        expected += burst;
        for (int i = 0; i < burst; ++i) {
            match.server.Send(message, Delivery::ReliableOrdered);
            for (auto& client : match.clients) client.host->Send(message, Delivery::ReliableOrdered);
        }
        // The server hears from six clients and each client only from the server. After the first
        // pass with a burst of 5, the server must have 30 messages and each client 5.
        while (match.received < expected * 6 ||
               std::ranges::any_of(match.clients, [=](auto& client) { return client.received < expected; }))
            match.Poll();
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    auto after = match.server.GetStatistics();
    // Each message of a burst is delivered 12 times: to six clients from the server, and to the
    // server from six clients.
    state.counters["messages"] = benchmark::Counter(double(expected) * 12, benchmark::Counter::kIsRate);
    state.counters["datagrams"] = benchmark::Counter(
        double(after.packetsSent - before.packetsSent + after.packetsReceived - before.packetsReceived),
        benchmark::Counter::kIsRate);
}
BENCHMARK(FullDatagrams)->Arg(5)->Arg(15)->Arg(50)->UseRealTime()->Unit(benchmark::kMillisecond);

/// Measures a tick of a server's main thread: it sends twelve states to each of six players and reads their input.
void Tick(benchmark::State& state) {
    Match match;
    std::string snapshot(90, 's'), input(60, 'i');
    for (auto _ : state) {
        for (int i = 0; i < 12; ++i) match.server.Send(snapshot, Delivery::Unreliable);
        match.server.Poll();
        // The clients' sends, the wait for delivery and their polls are not the server's work, so
        // the clock stands still for them.
        state.PauseTiming();
        for (auto& client : match.clients) client.host->Send(input, Delivery::Unreliable);
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        match.Poll();
        state.ResumeTiming();
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    state.counters["datagrams per tick and player"] =
        double(match.server.GetStatistics().packetsSent) / double(state.iterations()) / 6;
}
// The number of ticks is fixed because each one sleeps for 3 ms off the clock. Choosing it by
// measured time would make the run very long.
BENCHMARK(Tick)->Iterations(300)->Unit(benchmark::kMicrosecond);

}  // namespace
