#pragma once

#include <algorithm>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

/// Corrects stored times after the player has set the device's clock wrong and then right again. Otherwise, bonuses
/// would end too early, or waiting times would last too long.
class PlayersClock {
public:
    /// Compares the current time with the record, and updates the record.
    explicit PlayersClock(localserver::ClockRecord& record);

    /// Returns the given start time, or the current time if the start is in the future because the clock was ahead.
    int64_t NotAhead(int64_t began) const { return std::min(began, now); }
    /// Returns the number of seconds by which to extend something that began at this time. 0 unless it began while the
    /// clock was behind, and the clock has just been corrected.
    int64_t OwedSince(int64_t began) const { return began >= behindFrom && began < behindUntil ? now - lastSeen : 0; }
    /// Returns the corrected end time of something whose start isn't stored. It is later than `end` if `end` was set
    /// while the clock was behind, and the clock has just been corrected.
    int64_t LaterEnd(int64_t end) const { return end > lastSeen && end < behindUntil ? end + now - lastSeen : end; }

private:
    int64_t now, lastSeen;
    // The period in which the clock was behind; 0 unless it has just been corrected
    int64_t behindFrom = 0, behindUntil = 0;
};

/// Returns whether the player's clock was set back and has run on from there for so many seconds. Then it was ahead
/// before. Until then, it may just as well be behind now.
bool WasClockAhead(const localserver::ClockRecord& record, int64_t seconds);

}  // namespace Stratolance::Local
