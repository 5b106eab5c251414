#include <benchmark/benchmark.h>

#include "data/Services.h"
#include "data/progress/LeaguesData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/platform/login/create_account_args.pb.h"
#include "protocol/social/arena.pb.h"
#include "standins/metagame/Boards.h"
#include "standins/metagame/Metagame.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance;

namespace {

/// A server whose players have all visited the arena in this season, and the leaderboard of their league in this week.
/// They are in the same league, which is the worst case.
class BusyServer {
public:
    explicit BusyServer(int64_t players) {
        Engine::World::Current().Time().SetWallClock([] { return Engine::DateTime::FromUnixSeconds(1'709'251'200); });
        std::string first;
        Ask(first, "authenticationHandler.createAccount", Protocol::Encode(protos::login::CreateAccountArgs()));
        const std::string season(
            Protocol::Decode<protos::GetArenaAnswer>(Ask(first, "arenaHandler.getArena"))->season_id());
        metagame.Change([&](Local::Request& request) {
            for (auto& place : Local::Boards::Top(request, "arena/" + season, 100)) {
                examples.push_back(request.Find(place.id)->record);
            }
        });
        const LeaguesData& leagues = metagame.Content().configs.Leagues();
        const int64_t week = leagues.GetPeriodForTimestamp(Services::UtcNow()).first.ToUnixSeconds();
        constexpr int64_t AtOnce = 1000;
        // Players who enter the arena's ranking between two others get scores next to theirs. With 100,000 players, up
        // to about this many scores follow each other without a gap.
        constexpr int64_t InARow = 5000;
        for (int64_t next = 0; next < players;) {
            metagame.Change([&](Local::Request& request) {
                for (const int64_t end = std::min(next + AtOnce, players); next < end; ++next) {
                    const std::string id = AddPlayer(request, double(next) / double(players));
                    const int64_t number = next / leagues.MaxBracketSize() + 1;
                    request.SetScore("arena/" + season, id, -next - next / InARow * 1'000'000);
                    request.SetScore(
                        "league/" + std::to_string(week) + "/0" + (number == 1 ? "" : "/" + std::to_string(number)), id,
                        0);
                }
            });
        }
    }

    /// Adds a player who hasn't visited anything yet, and returns their id.
    std::string AddVisitor(double weakness) {
        std::string id;
        metagame.Change([&](Local::Request& request) { id = AddPlayer(request, weakness); });
        return id;
    }

    std::string Ask(std::string& player, const std::string& route, std::string arguments = {}) {
        auto reply = metagame.Answer(player, {"metagame." + route, std::move(arguments), false, {}});
        if (reply.error) throw std::runtime_error(reply.error->msg);
        return std::move(reply.body);
    }

private:
    /// A player with weakness 0 has the strongest squad, and one with almost 1 the weakest.
    std::string AddPlayer(Local::Request& request, double weakness) {
        localserver::AccountRecord record = examples[size_t(weakness * double(examples.size()))];
        const std::string id = Engine::NewUuid();
        record.mutable_player()->set_player_id(id);
        record.mutable_player()->set_league_index(0);
        request.Add(std::move(record));
        request.database.Run("INSERT INTO account(id, token, record) VALUES(?, 'token', '')", id);
        return id;
    }

    const Support::TemporaryFolder folder;
    Local::Metagame metagame{folder / "accounts.sqlite"};
    /// Accounts of simulated players, the strongest first.
    std::vector<localserver::AccountRecord> examples;
};

/// Measures the first visit of players of all strengths. The argument is the number of other players.
void VisitFirst(benchmark::State& state, const char* route) {
    Engine::World world{{.content = "content"}};
    BusyServer server(state.range(0));
    double weakness = 0;
    for (auto _ : state) {
        state.PauseTiming();
        std::string visitor = server.AddVisitor(weakness);
        weakness += 1.0 / double(state.max_iterations);
        state.ResumeTiming();
        server.Ask(visitor, route);
    }
}
BENCHMARK_CAPTURE(VisitFirst, Arena, "arenaHandler.getArena")
    ->Arg(1'000)
    ->Arg(100'000)
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(VisitFirst, League, "leaderboardHandler.getLeagueLeaderboard")
    ->Arg(1'000)
    ->Arg(100'000)
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond);

}  // namespace
