/*
 * Times the test whether clouds lie between two points, on the cloud map of the archipelago, and
 * reports how often they do. The argument is the distance between the points.
 */
#include <benchmark/benchmark.h>

#include "engine/world/World.h"
#include "match/jets/targeting/JetTargetableSystem.h"
#include "match/map/MapGround.h"
#include "support/Allocations.h"

using namespace Stratolance::Match;

namespace {

/// Measures the question whether a cloud hides one jet from another. Each jet asks it for most enemies in every tick.
void HideBehindClouds(benchmark::State& state) {
    Engine::World world;
    const auto shape = MapShape::Of("archipelago");
    auto& clouds = Engine::Entity::Create("Clouds").Add<CloudComponent>();
    clouds.cloudHitMapBounds = shape->cloudBounds;
    clouds.textureSize = shape->cloudSize;
    clouds.cloudHitMapStorage = shape->clouds;

    // Drawn in advance, so that random numbers cost nothing in the measured part.
    Engine::Vector3 places[256], ways[256];
    for (int i = 0; i < 256; ++i) {
        // Heights lie between 600 and 1,200.
        places[i] = Engine::Scale(world.Randoms().InsideUnitSphere(), {3000, 300, 3000}) + Engine::Vector3{0, 900, 0};
        // Flattened first, then normalised, so the ways are mostly level but have exactly the
        // wanted length.
        ways[i] = Normalized(Engine::Scale(world.Randoms().InsideUnitSphere(), {1, 0.2f, 1})) * float(state.range(0));
    }
    size_t round = 0, hidden = 0;
    Run(state, [&] {
        const size_t i = round++ % 256;
        hidden += clouds.Between(places[i], places[i] + ways[i]);
    });
    state.counters["hidden"] = double(hidden) / double(round);
}
BENCHMARK(HideBehindClouds)->ArgName("metres")->Arg(500)->Arg(1500)->Arg(2600);

}  // namespace
