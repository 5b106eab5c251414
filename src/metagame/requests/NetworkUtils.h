#pragma once

#include <algorithm>
#include <cmath>

#include "engine/world/World.h"

namespace Stratolance::NetworkUtils {

/// How long to wait after so many failures, so that clients that failed together don't come back together: twice as
/// long each time, up to the cap, of which a random part of the second half is left out.
inline int CalculateRetryBackoff(int retry, int cap) {
    int half = int(std::min(std::ldexp(1.0, retry + 1), double(cap))) / 2;
    return Engine::World::Current().Randoms().Range(half, 2 * half);
}

}  // namespace Stratolance::NetworkUtils
