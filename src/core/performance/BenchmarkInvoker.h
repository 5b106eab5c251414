#pragma once

#include "engine/base/Event.h"
#include "engine/world/World.h"

namespace Stratolance {

/// Tells measured runs when the match around their flight begins and ends, just inside the performance monitor's own
/// marker of it. Matches themselves read nothing of it.
struct BenchmarkInvoker {
    static inline const Engine::WorldLocal<bool> Enabled;
    /// For random numbers that are to be the same in every run.
    static constexpr int FixedRandomSeed = 0x1337;

    static inline const Engine::WorldLocal<Engine::Event<>> OnMatchStarted, OnMatchEnded;
};

}  // namespace Stratolance
