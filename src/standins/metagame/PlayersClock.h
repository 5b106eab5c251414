#pragma once

#include <algorithm>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

/// The clock as a player's game has shown it. He may have set it wrong and right again: that costs him nothing, and he
/// doesn't wait until a wrong clock would have been right.
class PlayersClock {
public:
    /// Takes note of the time that it shows now.
    explicit PlayersClock(localserver::ClockRecord& record);

    /// What began in the future begins now.
    int64_t NotAhead(int64_t began) const { return std::min(began, now); }
    /// For how many seconds what began then shall last longer: the clock was behind, and is right again.
    int64_t OwedSince(int64_t began) const { return began >= behindFrom && began < behindUntil ? now - lastSeen : 0; }
    /// The same for something of which only the end is known.
    int64_t LaterEnd(int64_t end) const { return end > lastSeen && end < behindUntil ? end + now - lastSeen : end; }

private:
    int64_t now, lastSeen;
    // While it was behind; 0 unless that has just been mended
    int64_t behindFrom = 0, behindUntil = 0;
};

}  // namespace Stratolance::Local
