/*
 * Times single ticks of a bot fight and reports, besides the mean, the 99th percentile and the
 * share of ticks that allocate memory. The fight runs for two simulated minutes before the loop,
 * with the chosen number of ship parts added.
 */
#include <algorithm>
#include <chrono>
#include <vector>

#include "match/jets/Arena.h"
#include "match/jets/bots/Dogfight.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

/// Measures a match server's frame with one tick: six bots fight over the archipelago, among parts of ships.
void TickOfFight(benchmark::State& state) {
    Arena arena;
    AddGround();
    Dogfight fight(arena);
    for (int i = 0; i < 6; ++i) {
        auto launch = fight.Launch(fight.AddBot(i % 2 ? Stratolance::Team::TeamId2 : Stratolance::Team::TeamId1),
                                   "dart", arena.aircrafts);
        while (!launch.Done()) arena.world.RunFrame(0);
        launch.Result();
    }
    fight.AddShipParts(int(state.range(0)));
    arena.Tick(Clock::ToTicks(120));

    std::vector<double> times;
    // The allocation check below comes after the push, so a vector that grew in the loop would
    // make a tick look as if it had allocated.
    times.reserve(10'000'000);
    size_t allocating = 0;
    for (auto _ : state) {
        const size_t before = allocations;
        const auto start = std::chrono::steady_clock::now();
        arena.Tick();
        times.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
        allocating += allocations != before;
    }
    // Of 1,000 times this is index 990. The partial sort puts the right value there without
    // ordering the rest.
    const auto place = times.begin() + ptrdiff_t(double(times.size()) * 0.99);
    std::nth_element(times.begin(), place, times.end());
    state.counters["p99_us"] = *place;
    state.counters["allocating_%"] = 100 * double(allocating) / double(times.size());
}
BENCHMARK(TickOfFight)->ArgName("ship_parts")->Arg(0)->Arg(35)->Unit(benchmark::kMicrosecond)->MinTime(3);

}  // namespace
