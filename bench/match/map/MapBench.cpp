#include <benchmark/benchmark.h>
#include <malloc.h>

#include "engine/world/World.h"

namespace {

const char* const Maps[] = {"Archipelago", "Desert", "Volcano"};

double MebibytesInUse() {
    const auto info = mallinfo2();
    return double(info.uordblks + info.hblkhd) / (1 << 20);
}

/// Measures the loading of a map on a match server. The first room on a map generates its terrain for all rooms.
void LoadMap(benchmark::State& state) {
    const double before = MebibytesInUse();
    double used = 0;
    for (auto _ : state) {
        Engine::World world{{.content = "content"}};
        auto loading = world.GetScenes().Load(std::string("environments/") + Maps[state.range(0)] + "Server");
        while (!loading.Done()) world.RunFrame(0);
        used = MebibytesInUse() - before;
    }
    state.counters["MiB"] = used;
    state.SetLabel(Maps[state.range(0)]);
}
BENCHMARK(LoadMap)->Name("FirstRoom")->DenseRange(0, 2)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadMap)->Name("FurtherRoom")->DenseRange(0, 2)->Unit(benchmark::kMillisecond);

}  // namespace
