#include <benchmark/benchmark.h>

#include "engine/ui/Tween.h"
#include "engine/world/World.h"

using namespace Engine;

/// Measures a frame in which 1,000 objects move.
static void ThousandTweens(benchmark::State& state) {
    World world;
    for (int i = 0; i < 1000; ++i) {
        MoveLocalX(Entity::Create("e"), 100, 1).SetEase(Ease::InOutCubic).SetLoops(-1, LoopType::Yoyo);
    }
    for (auto _ : state) world.RunFrame();
}
BENCHMARK(ThousandTweens)->Unit(benchmark::kMicrosecond);

/// Measures a fade from its creation to its end.
static void MakeAndEndTween(benchmark::State& state) {
    World world;
    Entity& entity = Entity::Create("e");
    for (auto _ : state) {
        Scale(entity, 2, 0.1f);
        world.RunFrame(0.05);
        world.RunFrame(0.05);
        world.RunFrame(0.05);
    }
}
BENCHMARK(MakeAndEndTween);
