#pragma once

#include "match/net/Clock.h"

namespace Stratolance::Match {

/// Converts ticks of the match clock to the seconds that a countdown shows, rounded up.
inline int SecondsOfTicks(int ticks) {
    constexpr int TicksPerSecond = 40;
    return ticks > 0 ? (ticks + TicksPerSecond - 1) / TicksPerSecond : 0;
}

}  // namespace Stratolance::Match
