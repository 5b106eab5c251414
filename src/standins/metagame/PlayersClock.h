#pragma once

#include <algorithm>

#include "standins/metagame/records.pb.h"

namespace Stratolance::Local {

/// Corrects stored times after a player set their device's clock wrong and then right again. The player loses nothing,
/// and doesn't have to wait until the wrong time has really come.
class PlayersClock {
public:
    /// Compares the current time with the record, and updates it.
    explicit PlayersClock(localserver::ClockRecord& record);

    /// Returns the start of something, which can't be later than now: if it was stored while the clock was ahead, it
    /// starts now.
    int64_t NotAhead(int64_t began) const { return std::min(began, now); }
    /// Returns by how many seconds to extend something that began at this time. 0 unless it began while the clock was
    /// behind, and the clock has just been corrected.
    int64_t OwedSince(int64_t began) const { return began >= behindFrom && began < behindUntil ? now - lastSeen : 0; }
    /// Returns the end of something whose start isn't stored. It is later than the given one if that was set while the
    /// clock was behind, and the clock has just been corrected.
    int64_t LaterEnd(int64_t end) const { return end > lastSeen && end < behindUntil ? end + now - lastSeen : end; }

private:
    int64_t now, lastSeen;
    // The period in which the clock was behind; 0 unless it has just been corrected
    int64_t behindFrom = 0, behindUntil = 0;
};

}  // namespace Stratolance::Local
