#include "match/net/NetTime.h"
#include "match/net/Timeline.h"

#include "engine/world/World.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

struct TimelinePoint {
    Engine::Quaternion rotation;
    Engine::Vector3 position, velocity, targetPosition;
    bool shooting = false;
};

/// A timeline with a state for every second tick, as long as the delay with which remote jets are shown.
struct RemoteJet {
    Engine::World world;
    Timeline<TimelinePoint> states;
    int tick = 0;

    void Advance() {
        tick += 2;
        states.Add(tick, {});
        states.Prune(tick - NetConstants::DelayRemote);
    }
};

/// Measures the work for each received state of a remote jet.
void AddInterpolateAndPrune(benchmark::State& state) {
    RemoteJet jet;
    Run(state, [&] {
        jet.Advance();
        jet.states.Lerp(float(jet.tick - NetConstants::DelayRemote) + 0.5f, [](auto a, auto b, float factor) {
            benchmark::DoNotOptimize(a.data.position.x + b.data.position.x * factor);
        });
    });
}
BENCHMARK(AddInterpolateAndPrune);

/// Measures the iteration over the inputs that a correction of the player's own jet applies again.
void ReplayTwelveTicks(benchmark::State& state) {
    RemoteJet jet;
    for (int i = 0; i < 20; ++i) jet.Advance();
    Run(state, [&] {
        jet.states.Simulate(jet.tick - NetConstants::DelayRollback, jet.tick, [](int tick, const TimelinePoint& one) {
            benchmark::DoNotOptimize(one.position.x + float(tick));
        });
    });
}
BENCHMARK(ReplayTwelveTicks);

}  // namespace
