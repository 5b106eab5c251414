#pragma once

#include "match/net/Clock.h"

namespace Stratolance::Match {

/// As a countdown shows them: begun seconds count.
inline int SecondsOfTicks(int ticks) {
    constexpr int TicksPerSecond = 40;
    return ticks > 0 ? (ticks + TicksPerSecond - 1) / TicksPerSecond : 0;
}

}  // namespace Stratolance::Match
