/*
 * Times the authentication request of the local metagame with different numbers of accounts.
 * Accounts are created and their login messages encoded beforehand, so the timed loop only sends
 * these messages and checks the replies.
 */
#include <benchmark/benchmark.h>

#include "engine/world/World.h"
#include "protocol/platform/login/authenticate_args.pb.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "standins/metagame/Metagame.h"

using namespace Stratolance;

/// Measures the login of a known player. The argument is the number of accounts.
static void LogIn(benchmark::State& state) {
    Engine::World world{{.content = "content"}};
    Local::Metagame metagame("");
    std::vector<std::string> logins;
    for (int i = 0; i < state.range(0); ++i) {
        // Starts empty; Answer puts the new account's id into it, which the login below needs.
        std::string player;
        const auto reply = metagame.Answer(player, {"metagame.authenticationHandler.createAccount",
                                                    Protocol::Encode(protos::login::CreateAccountArgs()),
                                                    false,
                                                    {}});
        protos::login::AuthenticateArgs args;
        args.set_id(player);
        args.set_security_token(
            Protocol::Decode<protos::login::CreateAccountResponse>(reply.body).value().security_token());
        logins.push_back(Protocol::Encode(args));
    }
    size_t next = 0;
    for (auto _ : state) {
        // Each login starts without a known player, as on a new connection.
        std::string player;
        const auto reply = metagame.Answer(
            player, {"metagame.authenticationHandler.authenticate", logins[next++ % logins.size()], false, {}});
        if (reply.error) state.SkipWithError(reply.error->msg.c_str());
    }
}
// With the library's default multiplier of 8, this runs with 100, 512 and 1000 accounts.
BENCHMARK(LogIn)->Range(100, 1000)->Unit(benchmark::kMicrosecond);
