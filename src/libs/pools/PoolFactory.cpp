/*
 * Clones a pool's template and adds a new UUID to the name, as in "Row(<uuid>)", to tell copies
 * apart.
 */
#include "libs/pools/PoolFactory.h"

#include "engine/base/Uuid.h"

namespace Stratolance::Framework::Pool {

Engine::Entity& PoolFactory::Copy(const Engine::Entity& original, Engine::Entity* parent) {
    Engine::Entity& copy = original.Clone(parent);
    copy.SetName(original.Name() + "(" + Engine::NewUuid() + ")");
    return copy;
}

}  // namespace Stratolance::Framework::Pool
