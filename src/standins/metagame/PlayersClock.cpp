/*
 * Notices when the clock has gone back, and keeps the lowest time seen since then until the clock
 * reaches the latest known time again.
 */
#include "standins/metagame/PlayersClock.h"

#include "standins/metagame/Account.h"

namespace Stratolance::Local {

PlayersClock::PlayersClock(localserver::ClockRecord& record) : now(UnixNow()), lastSeen(record.seen()) {
    constexpr int64_t Hour = 3600;
    const int64_t latest = std::max(record.latest(), lastSeen);
    if (now < lastSeen) {
        record.set_set_back_to(record.set_back_to() == 0 ? now : std::min(record.set_back_to(), now));
        record.set_latest(latest);
    } else if (record.set_back_to() != 0 && now >= latest) {
        // For example, the clock goes from 10000 to 4000 and later to 10500. The period is then
        // 4000 to 10000, and lastSeen is 4000, so 6500 seconds are owed.
        behindFrom = record.set_back_to();
        behindUntil = latest;
        record.clear_set_back_to();
    }
    if (now < lastSeen || now - lastSeen >= Hour) record.set_seen(now);
}

bool WasClockAhead(const localserver::ClockRecord& record, int64_t seconds) {
    return record.set_back_to() != 0 && UnixNow() - record.set_back_to() >= seconds;
}

}  // namespace Stratolance::Local
