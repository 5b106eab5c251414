/*
 * Times the recording of draw calls, their execution on an offscreen device, and a frame without
 * any device. Record fills a command list with the same 5,000 cubes for the first two benchmarks.
 * RecordDraws clears and refills its list in each pass, while RunDraws records once and runs that
 * list again and again.
 */
#include <benchmark/benchmark.h>

#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"

using namespace Engine;

namespace {
constexpr int Draws = 5000;

/// Records draw calls that each have a transform and material values of their own.
void Record(CommandList& list, const std::shared_ptr<const Mesh>& mesh, const std::shared_ptr<Material>& material) {
    // Static, so that the name is looked up only once and not for each recording.
    static const ShaderName Tint = "_BaseColor";
    Block block;
    for (int i = 0; i < Draws; ++i) {
        block.Set(Tint, Color{float(i % 7) / 7, 0.5f, 0.5f, 1});
        // Places the cubes in a grid of 100 columns and 50 rows. Cube 250 is at x = 0 and, by
        // integer division, at y = -23.
        list.Draw(mesh, Matrix4::Translation({float(i % 100) - 50, float(i / 100) - 25, 60}), material, 0, 0, &block);
    }
}

void RecordDraws(benchmark::State& state) {
    World world({.content = "content"});
    CommandList list;
    std::shared_ptr<const Mesh> mesh = Mesh::Cube();
    auto material = Material::Create("Lit");
    for (auto _ : state) {
        // Without this the list would grow by 5,000 draws in each pass.
        list.Clear();
        Record(list, mesh, material);
    }
    state.SetItemsProcessed(state.iterations() * Draws);
}
BENCHMARK(RecordDraws)->Unit(benchmark::kMicrosecond);

void RunDraws(benchmark::State& state) {
    World world({.content = "content"});
    GraphicsDevice& device = GraphicsDevice::OpenOffscreen(world, 64, 64);
    CommandList list;
    Record(list, Mesh::Cube(0.1f), Material::Create("Lit"));
    for (auto _ : state) {
        list.Run();
        state.PauseTiming();
        // Reading the picture back makes the device finish its work, so that it does not pile up
        // and slow later passes. The clock is stopped meanwhile.
        device.Read(*device.Screen(), 0);
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * Draws);
}
BENCHMARK(RunDraws)->Unit(benchmark::kMicrosecond);

/// Measures the frame of a match server, which draws nothing.
void HeadlessFrame(benchmark::State& state) {
    World world({.content = "content"});
    Entity::Create("Camera").Add<Camera>();
    for (int i = 0; i < Draws; ++i) Entity::Create("Box").Add<MeshRenderer>().mesh = Mesh::Cube();
    for (auto _ : state) world.RunFrame(1.0 / 60);
}
BENCHMARK(HeadlessFrame)->Unit(benchmark::kMicrosecond);
}  // namespace
