/*
 * Compares unscaled time with the last accepted click. Rejected clicks don't extend the wait.
 */
#include "screens/common/ClickCooldown.h"

#include "engine/world/World.h"

namespace Stratolance {

bool ClickCooldown::LetsThrough() {
    const double now = Engine::World::Current().Time().UnscaledNow();
    if (now < lastAccepted + Seconds) return false;
    lastAccepted = now;
    return true;
}

}  // namespace Stratolance
