#pragma once

#include <cstdint>

namespace Stratolance::Match {

/// What time it is in this world's match. Written by Clock and PingController, read by everyone.
struct NetTime {
    float rtt = 0;     // milliseconds to the match server and back, averaged
    int64_t skew = 0;  // milliseconds that the match server's wall clock is ahead of ours
    int32_t tick = 0;  // the last one raised; 0 before the first
    float time = 0;    // seconds since the match began

    static NetTime& Now();
    /// Our own wall clock in Unix milliseconds, as it was when this was first asked: who sets it later moves no match.
    /// It goes on while the machine sleeps.
    static int64_t UnixTime();
};

/// Delays in ticks on which the game and the match server have to agree.
struct NetConstants {
    /// From making an input to its effect on the own jet.
    static constexpr int32_t DelayInput = 4;
    /// From the tick stamped on what other jets do to its effect here.
    static constexpr int32_t DelayRemote = 16;
    /// How much earlier the game applies its own input than the match server does.
    static constexpr int32_t DelayRollback = DelayRemote - DelayInput;
    /// How far another jet's missile is advanced when its launch is received.
    static constexpr int32_t DelayCompensation = DelayRemote + DelayRollback;
    /// Between two states that the match server sends of a jet or missile.
    static constexpr int32_t SyncTicks = 2;
};

}  // namespace Stratolance::Match
