#pragma once

#include <atomic>

#include <benchmark/benchmark.h>

/// Number of allocations of the whole program since its start.
extern std::atomic<size_t> allocations;

/// Runs the benchmark and reports the allocations per round. The first 100 rounds, in which buffers grow, don't count.
template <class Round>
void Run(benchmark::State& state, Round round) {
    for (int i = 0; i < 100; ++i) round();
    size_t before = allocations;
    for (auto _ : state) round();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
