#pragma once

#include <algorithm>
#include <cmath>

#include "engine/world/World.h"

namespace Stratolance::NetworkUtils {

/// Returns the number of seconds to wait before the next attempt. The delay doubles with each retry, up to the cap. It
/// is then shortened by a random amount, at most by half, so that clients that failed together don't all return at the
/// same moment.
inline int CalculateRetryBackoff(int retry, int cap) {
    int half = int(std::min(std::ldexp(1.0, retry + 1), double(cap))) / 2;
    return Engine::World::Current().Randoms().Range(half, 2 * half);
}

}  // namespace Stratolance::NetworkUtils
