#pragma once

#include "match/net/Clock.h"

namespace Stratolance::Match {

/// Frames are more frequent than ticks, so what ticks move is drawn on its way to its newest position. Returns the
/// number of seconds until it gets there.
inline float SecondsBehind() {
    const NetTime& now = NetTime::Now();
    const float sinceTick = now.time - float(now.tick) * Clock::DeltaTime;
    return Engine::Clamp(Clock::DeltaTime - sinceTick, 0.0f, Clock::DeltaTime);
}

}  // namespace Stratolance::Match
