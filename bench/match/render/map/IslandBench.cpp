#include <benchmark/benchmark.h>

#include "engine/render/GraphicsDevice.h"
#include "scenes/Island.h"

using namespace Engine;

namespace {
/// A whole frame at 1280 × 720, with its last pixel drawn, in each quality level of the match.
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

/// Everything that a phone makes while a match loads.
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
