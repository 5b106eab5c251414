#include "match/jets/Arena.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

/// Measures a match server's frame with one tick: six jets fly in circles and aim at each other.
void TickOfSixJets(benchmark::State& state) {
    Arena arena;
    for (int i = 0; i < 6; ++i) {
        auto& jet = arena.AddJet(i % 2 ? Stratolance::Team::TeamId2 : Stratolance::Team::TeamId1,
                                 {float(i) * 400, 1000, float(i % 3) * 300});
        auto& input = *jet.Get<InputComponent>();
        input.buffer.steerActive = true;
        input.buffer.steerDirection = {0.8f, 0.3f};
        input.buffer.thrust = 0.9f;
        input.buffer.targetId = (i + 1) % 6;
    }
    arena.Tick(400);
    Run(state, [&] { arena.Tick(); });
}
BENCHMARK(TickOfSixJets)->Unit(benchmark::kMicrosecond);

/// Measures a correction of the player's own jet, which simulates twelve ticks again.
void RollbackOfTwelveTicks(benchmark::State& state) {
    Arena arena;
    auto& jet = arena.AddJet();
    arena.Tick(100);
    auto& input = *jet.Get<InputComponent>();
    Run(state, [&] { input.Rollback(NetTime::Now().tick - 12); });
}
BENCHMARK(RollbackOfTwelveTicks)->Unit(benchmark::kMicrosecond);

/// Measures the way from an empty world to six jets in the air.
void MakeMatch(benchmark::State& state) {
    for (auto _ : state) {
        Arena arena;
        for (int i = 0; i < 6; ++i) arena.AddJet(Stratolance::Team::TeamId1, {float(i) * 400, 1000, 0});
    }
}
BENCHMARK(MakeMatch)->Unit(benchmark::kMillisecond);

}  // namespace
