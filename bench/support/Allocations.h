#pragma once

#include <atomic>

#include <benchmark/benchmark.h>

/// How often the program has asked for memory.
extern std::atomic<size_t> allocations;

/// Measures rounds and reports the allocations of each, leaving out the first ones, in which buffers grow.
template <class Round>
void Run(benchmark::State& state, Round round) {
    for (int i = 0; i < 100; ++i) round();
    size_t before = allocations;
    for (auto _ : state) round();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
