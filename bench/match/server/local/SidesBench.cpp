#include <benchmark/benchmark.h>

#include "data/aircraft/AircraftData.h"
#include "engine/world/World.h"
#include "match/server/local/BotMatch.h"
#include "protocol/Message.h"

using namespace Stratolance;
using namespace Stratolance::Match;

namespace {

/// Whether both sides of a mode win as often, for those who balance the game: equal bots on every map, all six with the
/// same aircraft, another for each match. In payload the first team attacks.
void FairSides(benchmark::State& state) {
    constexpr const char* Modes[] = {"payload", "skirmish", "deathmatch"};
    constexpr const char* Maps[] = {"archipelago", "desert", "volcano"};
    // One of each tier, with half of its parts on average.
    constexpr const char* Aircrafts[] = {"dart", "ram", "lance", "shadow"};
    double wins = 0, matches = 0, seconds = 0, targets = 0, livesLost[2] = {};
    for (auto _ : state) {
        Engine::World world({.content = "content", .seed = uint64_t(matches + 1)});
        BotMatch match(Modes[state.range(0)], Maps[state.range(1)], [&](protos::MatchInfo& info) {
            for (auto& pilot : *info.mutable_players()) {
                pilot.set_aircraft_id(Aircrafts[int(matches) % 4]);
                for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
                    Protocol::Set(*pilot.mutable_upgrades(), part, 1 + int(matches) / 4 % 3);
                }
                auto& missiles = *pilot.add_missiles();
                missiles.set_item_id("missile_default");
                missiles.set_amount(6);
            }
        });
        const MatchResult& result = match.Play();
        ++matches;
        wins += result.winners.size() == 1 ? double(result.winners[0] == 0) : 0.5;
        seconds += result.duration;
        for (size_t team = 0; team < 2; ++team) {
            for (auto& player : result.teams[team].players) {
                livesLost[team] += player.deaths;
                if (team == 0) targets += player.targets;
            }
        }
    }
    auto& out = state.counters;
    out["firstTeamWins"] = wins / matches;
    out["seconds"] = seconds / matches;
    out["targets"] = targets / matches;
    out["firstTeamDeaths"] = livesLost[0] / matches;
    out["secondTeamDeaths"] = livesLost[1] / matches;
}
BENCHMARK(FairSides)
    ->ArgNames({"mode", "map"})
    ->ArgsProduct({{0, 1, 2}, {0, 1, 2}})
    ->Unit(benchmark::kSecond)
    ->Iterations(48);

}  // namespace
