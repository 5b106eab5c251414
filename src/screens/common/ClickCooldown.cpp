#include "screens/common/ClickCooldown.h"

#include "engine/ui/PressSeries.h"
#include "engine/world/World.h"

namespace Stratolance {

bool ClickCooldown::LetsThrough() {
    Engine::World& world = Engine::World::Current();
    const double now = world.Time().UnscaledNow();
    const double lastAccepted = until - Seconds;
    if (now < until || Engine::PressSeries::Of(world).GoesOnSince(lastAccepted)) return false;
    until = now + Seconds;
    return true;
}

}  // namespace Stratolance
