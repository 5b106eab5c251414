#include <benchmark/benchmark.h>

#include "engine/world/World.h"
#include "libs/quenza/QuenzaClient.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "support/ScriptedServer.h"

namespace {

using protos::login::AuthenticateArgs;

/// Measures requests that are sent together and answered. The second argument is the size of each answer in bytes.
/// Client and server share a thread, so half of the time is the server's.
void Answer(benchmark::State& state) {
    Engine::World world;
    Support::ScriptedServer server;
    AuthenticateArgs reply;
    reply.set_additional_args(std::string(size_t(state.range(1)), 'x'));
    server.Answer("metagame.test.ask", [&](auto& request) { return request.Encode(reply); });
    Quenza::QuenzaClient client;
    client.Connect("127.0.0.1", server.Port(), {});
    while (client.State() != Quenza::QuenzaClientState::Connected) world.RunFrame(0);

    for (auto _ : state) {
        int64_t answered = 0;
        for (int64_t i = 0; i < state.range(0); ++i) {
            client.Request(Quenza::QuenzaRequest::For<AuthenticateArgs>(
                "metagame.test.ask", AuthenticateArgs(), [&](const AuthenticateArgs&) { ++answered; }, nullptr));
        }
        while (answered < state.range(0)) world.RunFrame(0);
        server.requests.clear();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.SetBytesProcessed(state.iterations() * state.range(0) * state.range(1));
}
BENCHMARK(Answer)->Args({1, 100})->Args({100, 100})->Args({1, 5'000'000})->UseRealTime()->Unit(benchmark::kMicrosecond);

}  // namespace
