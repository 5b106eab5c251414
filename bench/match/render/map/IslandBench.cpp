#include <benchmark/benchmark.h>

#include "core/quality/QualityManager.h"
#include "engine/render/GraphicsDevice.h"
#include "showroom/Island.h"

using namespace Engine;

namespace {
/// Measures a whole frame at 1280 × 720, until its last pixel is drawn. The argument is the graphics level.
void IslandFrame(benchmark::State& state) {
    World world({.content = "content"});
    GraphicsDevice& device = GraphicsDevice::OpenOffscreen(world, 1280, 720);
    IslandScene::Island island = IslandScene::Build();
    Quality::Current().SetLevel(int(state.range(0)));
    float time = 60;
    auto frame = [&] {
        IslandScene::Fly(island, time += 1 / 60.0f);
        world.RunFrame(1.0 / 60);
        device.Read(*device.Screen(), 0);
    };
    for (int i = 0; i < 10; ++i) frame();
    for (auto _ : state) frame();
    state.counters["draws"] = device.Statistics().draws;
    state.counters["triangles"] = double(device.Statistics().triangles);
    state.SetLabel(Quality::Current().Now().name + " on " + device.Facts().name);
}
BENCHMARK(IslandFrame)->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->UseRealTime();

/// Measures frames over a map while the camera circles. Only the main thread counts, on which software rendering
/// processes all triangles; the rest runs on all cores.
void MapFrame(benchmark::State& state, const char* map, float step) {
    World world({.content = "content"});
    GraphicsDevice& device = GraphicsDevice::OpenOffscreen(world, 1280, 720);
    auto loading = world.GetScenes().Load(std::string("environments/") + map);
    while (!loading.Done()) world.RunFrame(0);
    const int level = int(state.range(0));
    Quality::Current().SetLevel(level);
    world.RunFrame(0);
    HarroQualityManager::QualityManager::Instance()->SetCurrentLevel(level);
    IslandScene::Island island;
    island.jet = IslandScene::AddJet("titan", true);
    island.wing = IslandScene::AddJet("swallow", true);
    island.camera = &Entity::Create("Camera").Add<Camera>();
    island.camera->farPlane = 40000;
    float time = 60;
    auto frame = [&] {
        IslandScene::Fly(island, time += step);
        world.RunFrame(1.0 / 60);
        device.Read(*device.Screen(), 0);
    };
    for (int i = 0; i < 150; ++i) frame();
    double triangles = 0;
    for (auto _ : state) {
        frame();
        triangles += double(device.Statistics().triangles);
    }
    state.counters["triangles"] = {triangles, benchmark::Counter::kAvgIterations};
    state.SetLabel(Quality::Current().Now().name);
}
/// A full circle around the map, in steps so long that every frame builds new trees.
constexpr float Round = 1.1f;
BENCHMARK_CAPTURE(MapFrame, archipelago, "Archipelago", Round)
    ->DenseRange(0, 2)
    ->Iterations(104)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MapFrame, desert, "Desert", Round)->DenseRange(0, 2)->Iterations(104)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(MapFrame, volcano, "Volcano", Round)
    ->DenseRange(0, 2)
    ->Iterations(104)
    ->Unit(benchmark::kMillisecond);

/// Moves as fast as a jet does in a match.
BENCHMARK_CAPTURE(MapFrame, pace, "Archipelago", 1 / 60.0f)->Arg(1)->Iterations(104)->Unit(benchmark::kMillisecond);

/// Measures everything that a phone generates while a match loads.
void LoadMap(benchmark::State& state) {
    World world({.content = "content"});
    GraphicsDevice::OpenOffscreen(world, 1280, 720);
    for (auto _ : state) {
        auto loading = world.GetScenes().Load("environments/Archipelago");
        while (!loading.Done()) world.RunFrame(0);
    }
}
BENCHMARK(LoadMap)->Iterations(3)->Unit(benchmark::kMillisecond)->UseRealTime();
}  // namespace
