#include "screens/common/ClickCooldown.h"

#include "engine/world/World.h"

namespace Stratolance {

bool ClickCooldown::LetsThrough() {
    const double now = Engine::World::Current().Time().UnscaledNow();
    if (now < until) return false;
    until = now + Seconds;
    return true;
}

}  // namespace Stratolance
