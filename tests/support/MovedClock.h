#pragma once

#include <atomic>

#include "engine/base/Time.h"

namespace Support {

/// The system's clock plus an offset, so that tests with a real server don't have to wait until a match may end.
struct MovedClock {
    static inline std::atomic<int64_t> seconds{0};

    static Engine::DateTime Now() { return Engine::DateTime::SystemNow().AddSeconds(double(seconds)); }
};

}  // namespace Support
