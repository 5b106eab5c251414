#pragma once

#include "engine/base/Event.h"
#include "engine/world/World.h"

namespace Stratolance {

/// Notifies benchmarks when a match begins and ends. Both events are raised while the performance monitor's marker for
/// the match is active.
struct BenchmarkInvoker {
    static inline const Engine::WorldLocal<bool> Enabled;
    /// Seed for benchmarks, which need the same random numbers in every run.
    static constexpr int FixedRandomSeed = 0x1337;

    static inline const Engine::WorldLocal<Engine::Event<>> OnMatchStarted, OnMatchEnded;
};

}  // namespace Stratolance
