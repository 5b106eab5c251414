#pragma once

#include <atomic>

#include "engine/base/Time.h"

namespace Support {

/// The system's clock, for tests with a real server that don't wait until a match may have ended.
struct MovedClock {
    static inline std::atomic<int64_t> seconds{0};

    static Engine::DateTime Now() { return Engine::DateTime::SystemNow().AddSeconds(double(seconds)); }
};

}  // namespace Support
