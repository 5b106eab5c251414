#pragma once

#include <cstdint>

namespace Stratolance::Match {

/// The current time of this world's match. Written by Clock and PingController, read by everyone.
struct NetTime {
    float rtt = 0;     // average round trip to the match server in milliseconds
    int64_t skew = 0;  // milliseconds that the match server's wall clock is ahead of the local one
    int32_t tick = 0;  // number of the newest tick; 0 before the first
    float time = 0;    // seconds since the match began

    static NetTime& Now();
    /// Returns the local wall clock in Unix milliseconds. The system's clock is read only once, so changing it later
    /// doesn't disturb a match. Time that the computer sleeps is counted.
    static int64_t UnixTime();
};

/// Delays in ticks. The game and the match server must use the same values.
struct NetConstants {
    /// Ticks from an input to its effect on the player's own jet.
    static constexpr int32_t DelayInput = 4;
    /// Ticks from the moment when a state or an action is sent until it takes effect for the receiver.
    static constexpr int32_t DelayRemote = 16;
    /// Number of ticks by which the game applies its own input earlier than the match server does.
    static constexpr int32_t DelayRollback = DelayRemote - DelayInput;
    /// Number of ticks that another jet's missile is moved forward when its launch is received.
    static constexpr int32_t DelayCompensation = DelayRemote + DelayRollback;
    /// Ticks between two states that the match server sends of a jet or missile.
    static constexpr int32_t SyncTicks = 2;
};

}  // namespace Stratolance::Match
