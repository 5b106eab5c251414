#pragma once

#include "match/net/Clock.h"

namespace Stratolance::Match {

/// Returns by how many seconds moving objects are drawn behind their newest position. Frames are more frequent than
/// ticks, so between two ticks, objects are drawn on their way to that position.
inline float SecondsBehind() {
    const NetTime& now = NetTime::Now();
    const float sinceTick = now.time - float(now.tick) * Clock::DeltaTime;
    return Engine::Clamp(Clock::DeltaTime - sinceTick, 0.0f, Clock::DeltaTime);
}

}  // namespace Stratolance::Match
