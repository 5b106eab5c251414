#pragma once

#include "match/net/Clock.h"

namespace Stratolance::Match {

/// Returns how many seconds the drawn positions of moving objects lag behind the simulated ones. Frames are more
/// frequent than ticks, so each frame draws objects between their last two simulated positions.
inline float SecondsBehind() {
    const NetTime& now = NetTime::Now();
    const float sinceTick = now.time - float(now.tick) * Clock::DeltaTime;
    return Engine::Clamp(Clock::DeltaTime - sinceTick, 0.0f, Clock::DeltaTime);
}

}  // namespace Stratolance::Match
