#pragma once

#include <algorithm>
#include <cmath>

#include "engine/world/World.h"

namespace Stratolance::NetworkUtils {

/// Returns how long to wait before the next attempt. The delay doubles with each retry up to the cap, and is random
/// within its upper half, so that clients that failed together don't all return at the same moment.
inline int CalculateRetryBackoff(int retry, int cap) {
    int half = int(std::min(std::ldexp(1.0, retry + 1), double(cap))) / 2;
    return Engine::World::Current().Randoms().Range(half, 2 * half);
}

}  // namespace Stratolance::NetworkUtils
