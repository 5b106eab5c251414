#pragma once

#include "engine/base/Event.h"
#include "engine/world/World.h"

namespace Stratolance {

/// Raises events when a match begins and ends, for benchmarks that measure it. The performance monitor's marker for the
/// match starts just before and ends just after. Matches don't depend on any of this.
struct BenchmarkInvoker {
    static inline const Engine::WorldLocal<bool> Enabled;
    /// Seed for benchmarks, which need the same random numbers in every run.
    static constexpr int FixedRandomSeed = 0x1337;

    static inline const Engine::WorldLocal<Engine::Event<>> OnMatchStarted, OnMatchEnded;
};

}  // namespace Stratolance
