#include <fstream>

#include <benchmark/benchmark.h>
#include <unistd.h>

#include "engine/world/World.h"
#include "match/server/local/BotMatch.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

const char* const Modes[] = {"deathmatch", "skirmish", "payload"};

/// Returns the memory that this process uses.
double MegabytesInUse() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident) * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

struct Room {
    explicit Room(const char* mode, uint64_t seed = 1)
        : world({.content = "content", .seed = seed}), match(mode, "desert") {}
    Engine::World world;
    BotMatch match;
};

/// Measures a tick of a match room in which six jets fight.
void Tick(benchmark::State& state) {
    Room room(Modes[state.range(0)]);
    for (int i = 0; i < 40 * 40; ++i) room.match.Step();
    Run(state, [&] { room.match.Step(); });
    if (room.match.Result()) state.SkipWithError("the match is over");
    state.SetLabel(Modes[state.range(0)]);
    state.counters["rooms per core"] =
        benchmark::Counter(0.025, benchmark::Counter::kIsIterationInvariantRate, benchmark::Counter::kIs1000);
}
BENCHMARK(Tick)->DenseRange(0, 2)->Iterations(5000)->Unit(benchmark::kMicrosecond);

/// Measures the start of a room until all jets are in place. The first room also generates the map.
void Begin(benchmark::State& state) {
    for (auto _ : state) Room room("deathmatch");
}
BENCHMARK(Begin)->Unit(benchmark::kMillisecond);

/// Reports the memory that each further room of a process needs after half a minute.
void Memory(benchmark::State& state) {
    Room first("deathmatch");
    constexpr int Rooms = 20;
    for (auto _ : state) {
        const double before = MegabytesInUse();
        std::vector<std::unique_ptr<Room>> rooms;
        for (int i = 0; i < Rooms; ++i) rooms.push_back(std::make_unique<Room>(Modes[i % 3], uint64_t(i)));
        for (int i = 0; i < 40 * 30; ++i) {
            for (auto& room : rooms) room->match.Step();
        }
        state.counters["MiB per room"] = (MegabytesInUse() - before) / Rooms;
        while (!rooms.empty()) rooms.pop_back();
    }
}
BENCHMARK(Memory)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
