#pragma once

#include "match/net/Clock.h"

namespace Stratolance::Match {

/// Pictures come more often than ticks. What ticks move is shown on its way to where the last one has put it: this many
/// seconds before it gets there.
inline float SecondsBehind() {
    const NetTime& now = NetTime::Now();
    const float sinceTick = now.time - float(now.tick) * Clock::DeltaTime;
    return Engine::Clamp(Clock::DeltaTime - sinceTick, 0.0f, Clock::DeltaTime);
}

}  // namespace Stratolance::Match
