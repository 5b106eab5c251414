/*
 * Times how long the generators of terrain, props, clouds, sky, jets, icons and sound take, with
 * one benchmark for each kind of work. The timed loops make their product anew and hand its data
 * to DoNotOptimize, so that the compiler cannot drop the work. Where a terrain is only the input,
 * it is built once before the loop and stays out of the result. The benchmarks share no state, so
 * they can run alone or in any order.
 */
#include <benchmark/benchmark.h>

#include "art/CloudField.h"
#include "art/JetModel.h"
#include "art/Pictures.h"
#include "art/Props.h"
#include "art/Sky.h"
#include "art/TerrainPaint.h"
#include "engine/generate/Sounds.h"

using namespace Art;
using namespace Engine;

namespace {

void MakeTerrain(benchmark::State& state, const char* map) {
    // The terrain is a temporary that lives until the end of the full expression, so the pointer
    // is still valid when DoNotOptimize takes it.
    for (auto _ : state) benchmark::DoNotOptimize(Terrain(TerrainRecipe::Preset(map)).Samples().data());
}
BENCHMARK_CAPTURE(MakeTerrain, archipelago, "archipelago")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(MakeTerrain, desert, "desert")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(MakeTerrain, volcano, "volcano")->Unit(benchmark::kMillisecond)->UseRealTime();

void PaintGround(benchmark::State& state) {
    Terrain terrain(TerrainRecipe::Preset("archipelago"));
    for (auto _ : state) benchmark::DoNotOptimize(PaintTerrain(terrain, 2048).pixels.data());
}
BENCHMARK(PaintGround)->Unit(benchmark::kMillisecond)->UseRealTime();

void PlaceEverything(benchmark::State& state) {
    Terrain terrain(TerrainRecipe::Preset("archipelago"));
    for (auto _ : state) benchmark::DoNotOptimize(PlaceProps(terrain).data());
}
BENCHMARK(PlaceEverything)->Unit(benchmark::kMillisecond);

void HeightAtPoint(benchmark::State& state) {
    Terrain terrain(TerrainRecipe::Preset("archipelago"));
    float x = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(terrain.HeightAt(x, -x));
        // Walks along the diagonal (x, -x) in steps of 13.7, so that successive lookups hit
        // different places. After about 511 steps x passes 7000 and starts again at -7000.
        x = x > 7000 ? -7000 : x + 13.7f;
    }
}
BENCHMARK(HeightAtPoint);

void MakeClouds(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(CloudField(CloudRecipe()).Density().data());
}
BENCHMARK(MakeClouds)->Unit(benchmark::kMillisecond)->UseRealTime();

void MakeSkyCube(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(PaintSky(SkyRecipe(), 512)[0].pixels.data());
}
BENCHMARK(MakeSkyCube)->Unit(benchmark::kMillisecond)->UseRealTime();

void MakeJet(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(JetModel(JetRecipe::For("titan")).hull.data());
}
BENCHMARK(MakeJet)->Unit(benchmark::kMillisecond);

void PaintOneJet(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(PaintJet(JetRecipe::For("titan"), 1024).pixels.data());
}
BENCHMARK(PaintOneJet)->Unit(benchmark::kMillisecond)->UseRealTime();

void DrawIcon(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(DrawPicture("icon-chest", 64).pixels.data());
}
BENCHMARK(DrawIcon)->Unit(benchmark::kMicrosecond);

void MakeSecondOfNoise(benchmark::State& state) {
    // The recipe is filled before the loop, so only MakeSound is timed: one second of a noise
    // layer and a saw layer with four voices.
    SoundRecipe recipe{.seconds = 1, .room = 0.5f};
    recipe.layers.push_back({.wave = SoundLayer::Wave::Noise, .lowPass = 900});
    recipe.layers.push_back({.wave = SoundLayer::Wave::Saw, .voices = 4, .lowPass = 900});
    for (auto _ : state) benchmark::DoNotOptimize(MakeSound(recipe).samples.data());
}
BENCHMARK(MakeSecondOfNoise)->Unit(benchmark::kMillisecond);

}  // namespace
