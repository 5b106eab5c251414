#include "screens/common/ClickCooldown.h"

#include "engine/ui/PressSeries.h"
#include "engine/world/World.h"

namespace Stratolance {

bool ClickCooldown::LetsThrough() {
    Engine::World& world = Engine::World::Current();
    const double now = world.Time().UnscaledNow();
    if (now < lastAccepted + Seconds || Engine::PressSeries::Of(world).GoesOnSince(lastAccepted)) return false;
    lastAccepted = now;
    return true;
}

}  // namespace Stratolance
