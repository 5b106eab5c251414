/*
 * Times a server tick with six jets whose input arrives as datagrams. Each round delivers one
 * input message per jet, runs the tick and empties the list of sent messages.
 */
#include "match/jets/Arena.h"
#include "match/jets/sync/EchoSystem.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/jets/sync/JetSyncSystem.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

/// Measures what the network adds to a match server's tick with six jets: states, echoes and the players' input.
void ServerTick(benchmark::State& state) {
    Arena arena;
    auto& transport = arena.network.transport;
    std::vector<JetSystemsController*> jets;
    for (int i = 0; i < 6; ++i) {
        auto& jet = arena.AddJet(Stratolance::Team::TeamId1, {float(i) * 500, 1000, 0});
        // Swaps the flushing of input for its remote counterpart, so that the jets are steered by
        // what the transport receives.
        jet.Get<InputFlushSystem>()->SetEnabled(false);
        jet.Get<InputRemoteSystem>()->id = i;
        jet.Get<InputRemoteSystem>()->Initialize(arena.network.router, transport.connection->Id(), "player");
        jet.Get<InputRemoteSystem>()->SetEnabled(true);
        jet.Get<JetSyncSystem>()->SetEnabled(true);
        jet.Get<EchoSystem>()->SetEnabled(true);
        jets.push_back(&jet);
    }
    InputSyncArgs input{{.inputScheme = InputScheme::Basic, .steerDirection = {0.5f, 0.2f}, .steerActive = true}};
    std::vector<std::string> routes;
    // Built before the measurement to keep string construction out of it. Route i belongs to the
    // jet with id i.
    for (int i = 0; i < 6; ++i) routes.push_back(InputRoutes(i).sync);
    Run(state, [&] {
        for (auto& route : routes) transport.Receive(Datagram::Of(route, input));
        arena.Tick();
        // Without this the list would keep growing from round to round.
        transport.sent.clear();
    });
}
BENCHMARK(ServerTick)->Unit(benchmark::kMicrosecond);

}  // namespace
