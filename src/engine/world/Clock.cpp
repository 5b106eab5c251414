/*
 * Supplies the clock's real, UTC and local time, using the system where nothing replaces it.
 */
#include "engine/world/Clock.h"

#include <chrono>
#include <ctime>

namespace Engine {

double Clock::RealSinceStart() const {
    if (manual) return unscaledNow;
    // Ticks are taken as nanoseconds, so 1500000000 of them give 1.5 seconds.
    return double(std::chrono::steady_clock::now().time_since_epoch().count() - startedAt) * 1e-9;
}

DateTime Clock::UtcNow() const {
    return wallClock ? wallClock() : DateTime::SystemNow();
}

TimeSpan Clock::LocalOffset(DateTime utc) const {
    std::time_t seconds = std::time_t(utc.ToUnixSeconds());
    std::tm local{};
    tzset();  // the player may have travelled to another time zone
    localtime_r(&seconds, &local);
    // Includes daylight saving time if it applies at `utc`.
    return TimeSpan(local.tm_gmtoff * TimeSpan::TicksPerSecond);
}

}  // namespace Engine
